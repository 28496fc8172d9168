#pragma once

#include "framework/controllers/base_view_controller.h"

namespace vantrel {

/// The controller of a view that lies in another one, such as a button of the lobby or a pack of the shop. It
/// comes and goes with what it lies in, never by itself.
template <class TView>
class SubController : public BaseViewController<TView> {
protected:
    void InitializeAutoInTransition() override {}
};

}  // namespace vantrel

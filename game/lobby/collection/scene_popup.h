#pragma once

#include "framework/popups/popup_controller.h"

namespace vantrel {

class ScenePopupView : public BasePopupView {
    BOOST_DESCRIBE_CLASS(ScenePopupView, (BasePopupView), (), (), ())
};

/// The list of all gardens, for whoever is not at the lobby's page with it.
class ScenePopupController : public BasePopupController<ScenePopupView> {
public:
    ScenePopupController() { DefaultAssetName = "ScenePopup"; }
};

}  // namespace vantrel

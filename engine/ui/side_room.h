#pragma once

#include "engine/scene/component.h"

namespace vantrel {

/// Makes its rectangle wider than the canvas as soon as the window has that much room beside it, so that what
/// keeps to the edges leaves the middle free.
class SideRoom : public Component {
public:
    void OnLayout() override;

private:
    float _width = 0;  ///< on each side

    BOOST_DESCRIBE_CLASS(SideRoom, (Component), (), (), (_width))
};

}  // namespace vantrel

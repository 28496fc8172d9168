#pragma once

#include "engine/scene/component.h"

namespace vantrel {

/// How large it becomes: as large as fits into the parent, or just large enough to cover it.
enum class AspectMode : uint8_t { Inside, Around };
BOOST_DESCRIBE_ENUM(AspectMode, Inside, Around)

/// Keeps the shape of its object's rectangle while the parent changes its own.
class AspectFit : public Component {
public:
    /// Sets the shape as width by height.
    void SetAspect(float aspect) { _aspect = aspect; }

    void OnLayout() override;

private:
    AspectMode _mode = AspectMode::Inside;
    float _aspect = 1;

    BOOST_DESCRIBE_CLASS(AspectFit, (Component), (), (), (_mode, _aspect))
};

}  // namespace vantrel

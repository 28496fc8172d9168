#pragma once

#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "framework/platform/device_service.h"

namespace vantrel {

/// Keeps its rectangle clear of the notches and round corners of the screen.
class ScreenSafeArea : public Component {
public:
    enum class Modes { All = 0, Horizontal = 1, Vertical = 2 };
    BOOST_DESCRIBE_NESTED_ENUM(Modes, All, Horizontal, Vertical)

    /// What remains of the screen, all in pixels. Symmetric margins count the wider of left and right for
    /// both; an aspect ratio above 0 narrows the rest to it.
    static Box Fit(Box safe, Vec2 screen, Modes mode, bool isSymmetric, float aspectRatio);

    void OnEnable() override;
    void OnLayout() override;

private:
    Modes _mode = Modes::All;
    bool _symmetricSafezoneMargins = true;
    bool _aspectRatioLimiter = false;
    /// These know better than the switch; one that stands in both is not limited.
    std::vector<PlatformType> _forceEnableLimiterForPlatforms, _forceDisableLimiterForPlatforms;
    Vec2 _aspectRatio;  ///< the widest shape, such as 9 by 16

    BOOST_DESCRIBE_CLASS(ScreenSafeArea, (Component), (), (),
                         (_mode, _symmetricSafezoneMargins, _aspectRatioLimiter,
                          _forceEnableLimiterForPlatforms, _forceDisableLimiterForPlatforms, _aspectRatio))
};

}  // namespace vantrel

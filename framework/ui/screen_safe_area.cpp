/*
 * Works out which part of the screen a rectangle may fill and sets its anchors to it. OnEnable
 * settles by platform whether the shape is limited; OnLayout then measures the camera, lets Fit
 * calculate in pixels and divides the result by the screen size.
 */
#include "framework/ui/screen_safe_area.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "framework/core/running_services.h"

namespace vantrel {

Box ScreenSafeArea::Fit(Box safe, Vec2 screen, Modes mode, bool isSymmetric, float aspectRatio) {
    if (isSymmetric) {
        // On a screen 1000 wide, a range from 40 to 980 has margins of 40 and 20; both become 40,
        // which leaves 40 to 960.
        const float margin = std::max(safe.min.x, screen.x - safe.max.x);
        safe.min.x = margin;
        safe.max.x = screen.x - margin;
    }
    if (mode == Modes::Horizontal) safe.min.y = 0, safe.max.y = screen.y;
    if (mode == Modes::Vertical) safe.min.x = 0, safe.max.x = screen.x;
    // Half of the surplus width, taken from both sides to keep the centre. A box of 1000 by 800 at
    // ratio 1 loses 100 on each side; a narrower box stays as it is.
    const float excess = (safe.max.x - safe.min.x - (safe.max.y - safe.min.y) * aspectRatio) / 2;
    if (aspectRatio > 0 && excess > 0) safe.min.x += excess, safe.max.x -= excess;
    return safe;
}

void ScreenSafeArea::OnEnable() {
    const auto* device = RunningServices::Find<DeviceService>();
    const PlatformType platform = device ? device->CurrentPlatform() : PlatformType::Unknown;
    const auto names = [platform](const std::vector<PlatformType>& platforms) {
        return Contains(platforms, platform);
    };
    if (names(_forceEnableLimiterForPlatforms)) _aspectRatioLimiter = true;
    if (names(_forceDisableLimiterForPlatforms)) _aspectRatioLimiter = false;
}

void ScreenSafeArea::OnLayout() {
    const Camera* camera = Engine().camera;
    RectTransform* rect = Object().Rect();
    if (!camera || !rect) return;
    const Vec2 screen = camera->Pixels();
    // A 0 tells Fit not to limit the shape.
    const float widest = _aspectRatioLimiter && _aspectRatio.y > 0 ? _aspectRatio.x / _aspectRatio.y : 0;
    // No desktop takes a corner off a window.
    const Box safe = Fit({{}, screen}, screen, _mode, _symmetricSafezoneMargins, widest);
    const Vec2 min{safe.min.x / screen.x, safe.min.y / screen.y},
        max{safe.max.x / screen.x, safe.max.y / screen.y};
    if (rect->AnchorMin() != min || rect->AnchorMax() != max) rect->SetAnchors(min, max);
}

}  // namespace vantrel

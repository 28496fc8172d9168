#include "framework/ui/canvas_scaler.h"

#include <algorithm>
#include <cmath>

#include "engine/render/camera.h"
#include "engine/scene/engine.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

namespace vantrel {

float CanvasScaler::ScaleFor(CanvasScaleMode mode, CanvasMatchMode match, Vec2 resolution, Vec2 canvas,
                             float pixel) {
    // No screen tells its true size: there, a length is as good as its pixels.
    if (mode != CanvasScaleMode::ScaleWithScreenSize) return pixel;
    const float byWidth = canvas.x / resolution.x, byHeight = canvas.y / resolution.y;
    switch (match) {
        case CanvasMatchMode::Expand:
            return std::min(byWidth, byHeight);
        case CanvasMatchMode::Shrink:
            return std::max(byWidth, byHeight);
        case CanvasMatchMode::MatchWidthOrHeight:
            break;
    }
    return std::sqrt(byWidth * byHeight);
}

void CanvasScaler::Set(CanvasScaleMode mode, CanvasMatchMode match, Vec2 resolution) {
    _scaleMode = mode;
    _screenMatchMode = match;
    _referenceResolution = resolution;
}

void CanvasScaler::OnLayout() {
    const Camera* camera = Engine().camera;
    if (!camera || _referenceResolution.x <= 0 || _referenceResolution.y <= 0) return;
    const Vec2 canvas = Object().Parent()->Rect()->Size();
    const float pixel = camera->Visible().Size().y / Canvas::WorldPerUnit / camera->Pixels().y;
    const float scale = ScaleFor(_scaleMode, _screenMatchMode, _referenceResolution, canvas, pixel);
    if (Object().LocalScale().x != scale) Object().SetLocalScale(scale);
    if (const Vec2 size = canvas / scale; Object().Rect()->Size() != size) Object().Rect()->SetSize(size);
}

}  // namespace vantrel

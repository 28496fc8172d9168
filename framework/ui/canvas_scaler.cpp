#include "framework/ui/canvas_scaler.h"

#include <algorithm>
#include <cmath>

#include "engine/render/camera.h"
#include "engine/scene/engine.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

namespace vantrel {

float CanvasScaler::ScaleWithin(Vec2 canvas) const {
    // Screens do not report their true size, so a constant physical size is treated as one in pixels.
    if (_scaleMode != CanvasScaleMode::ScaleWithScreenSize) {
        const Camera& camera = *Engine().camera;
        return camera.Visible().Size().y / Canvas::WorldPerUnit / camera.Pixels().y;
    }
    const float byWidth = canvas.x / _referenceResolution.x, byHeight = canvas.y / _referenceResolution.y;
    switch (_screenMatchMode) {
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
    if (!Engine().camera || _referenceResolution.x <= 0 || _referenceResolution.y <= 0) return;
    const Vec2 canvas = Object().Parent()->Rect()->Size();
    const float scale = ScaleWithin(canvas);
    if (Object().LocalScale().x != scale) Object().SetLocalScale(scale);
    if (const Vec2 size = canvas / scale; Object().Rect()->Size() != size) Object().Rect()->SetSize(size);
}

}  // namespace vantrel

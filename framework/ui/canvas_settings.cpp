#include "framework/ui/canvas_settings.h"

namespace vantrel {

void CanvasSettings::InjectSettings(Canvas& canvas) const {
    constexpr float nearest = 1;
    canvas.SetMode(RenderMode);
    canvas.SetSorting(AutoSetTopLayer ? SortingLayer::System : SortingLayerName, SortingOrder);
    canvas.SetPlaneDistance(
        PlaneDistanceMode == PlaneDistanceModes::Manual ? static_cast<float>(PlaneDistance) : nearest);
}

}  // namespace vantrel

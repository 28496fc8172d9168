#include "engine/ui/side_room.h"

#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/ui/canvas.h"

namespace vantrel {

void SideRoom::OnLayout() {
    RectTransform* rect = Object().Rect();
    if (!Engine().camera || !rect) return;
    const float shown = Engine().camera->Visible().Size().x / Canvas::WorldPerUnit;
    const float more = shown >= Canvas::Width + 2 * _width ? 2 * _width : 0;
    if (rect->SizeDelta().x != more) rect->SetSizeDelta({more, rect->SizeDelta().y});
}

}  // namespace vantrel

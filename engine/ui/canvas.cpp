#include "engine/ui/canvas.h"

#include <algorithm>

#include "engine/render/camera.h"
#include "engine/scene/scene.h"

namespace vantrel {

void Canvas::OnCreate() {
    RectTransform& rect = Object().AddRect();
    if (_mode == CanvasMode::World) return;
    Object().SetLocalScale(WorldPerUnit);
    rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    OnLayout();
}

void Canvas::OnLayout() {
    if (_mode == CanvasMode::World) return;
    const float shown = Engine().camera ? Engine().camera->Visible().Size().y / WorldPerUnit : 0;
    const Vec2 size{Width, std::max(shown, LeastHeight)};
    if (Object().Rect()->Size() != size) Object().Rect()->SetSize(size);
}

}  // namespace vantrel

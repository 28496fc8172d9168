#include "engine/ui/canvas.h"

#include <algorithm>

#include "engine/render/camera.h"
#include "engine/scene/scene.h"

namespace vantrel {

namespace {

constexpr float CameraDepth = -10, OverlayDepth = -1000;

}  // namespace

bool Canvas::FillsScreen() const { return _mode != CanvasMode::World && !Object().GetAbove<Canvas>(); }

void Canvas::SetMode(CanvasMode mode) {
    _mode = mode;
    TakeDepth();
    OnLayout();
}

void Canvas::SetPlaneDistance(float distance) {
    _planeDistance = distance;
    TakeDepth();
}

void Canvas::TakeDepth() {
    if (!FillsScreen()) return;
    const Vec2 place = Object().LocalPosition().XY();
    Object().SetLocalPosition(
        {place, _mode == CanvasMode::Overlay ? OverlayDepth : CameraDepth + _planeDistance});
}

void Canvas::OnCreate() {
    RectTransform& rect = Object().AddRect();
    if (!FillsScreen()) return;
    Object().SetLocalScale(WorldPerUnit);
    rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    TakeDepth();
    OnLayout();
}

void Canvas::OnLayout() {
    if (!FillsScreen()) return;
    const float shown = Engine().camera ? Engine().camera->Visible().Size().y / WorldPerUnit : 0;
    const Vec2 size{Width, std::max(shown, LeastHeight)};
    if (Object().Rect()->Size() != size) Object().Rect()->SetSize(size);
}

}  // namespace vantrel

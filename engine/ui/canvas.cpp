/*
 * Gives a screen-filling canvas its scale, depth and size, and leaves world and nested canvases as
 * they are. `OnCreate` adds the rectangle first, because `OnLayout` needs one.
 */
#include "engine/ui/canvas.h"

#include <algorithm>

#include "engine/render/camera.h"
#include "engine/scene/scene.h"

namespace vantrel {

namespace {

// In front of every tile of the board, but only just: the distance from a tile to a counter includes this
// depth.
constexpr float NearestDepth = -0.5f, DepthPerUnit = 0.001f, OverlayDepth = -0.9f;

}  // namespace

bool Canvas::FillsScreen() const {
    return _mode != CanvasMode::World && !Object().TryGetComponentFromAnyParent<Canvas>();
}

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
    // A smaller depth is nearer: distance 1 gives -0.499 and distance 100 gives -0.4, both behind
    // an overlay at -0.9.
    const float depth =
        _mode == CanvasMode::Overlay ? OverlayDepth : NearestDepth + DepthPerUnit * _planeDistance;
    Object().SetLocalPosition({Object().LocalPosition().XY(), depth});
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
    // World height becomes canvas units: 30 gives 3000, while 20 gives 2000 and is raised to 2400.
    // Without a camera the least height holds.
    const float shown = Engine().camera ? Engine().camera->Visible().Size().y / WorldPerUnit : 0;
    const Vec2 size{Width, std::max(shown, LeastHeight)};
    if (Object().Rect()->Size() != size) Object().Rect()->SetSize(size);
}

}  // namespace vantrel

#pragma once

#include "engine/input/pointer_handler.h"
#include "engine/render/draw_groups.h"

namespace vantrel {

/// Where a canvas lies. In the world it keeps its own size and place; otherwise it fills the screen. An
/// overlay lies in front of the other canvases of its layer and order.
enum class CanvasMode : uint8_t { Overlay = 0, Camera = 1, World = 2 };
BOOST_DESCRIBE_ENUM(CanvasMode, Overlay, Camera, World)

/// The root of a piece of interface: the screen, a popup, an alert. Its rectangle is 1100 units wide and as
/// high as the window shows, at least 2400; whatever a wide window shows beside it belongs to the garden.
///
/// Switched off, it hides all below it without stopping it. A canvas within another one, such as a page of
/// the lobby, keeps the rectangle that it was given there.
class Canvas : public SortingGroup, public ITouchFilter {
public:
    static constexpr float Width = 1100, LeastHeight = 2400;
    static constexpr float WorldPerUnit = 0.01f;

    CanvasMode Mode() const { return _mode; }
    void SetMode(CanvasMode mode);
    /// Sets the distance from the camera, in world units: of two canvases with the same layer and order the
    /// nearer one lies in front, and both lie in front of the board.
    void SetPlaneDistance(float distance);
    /// Off, touches reach what lies behind.
    void SetTouchable(bool touchable) { _touchable = touchable; }
    /// Makes it deaf: then it lies in the way of touches and does nothing with them.
    void SetDeaf(bool isDeaf) { _isDeaf = isDeaf; }

    bool IsInTreeOrder() const override { return true; }
    bool HidesWhenOff() const override { return true; }
    bool LetsTouch(Vec2) const override { return _touchable; }
    bool IsDeaf() const override { return _isDeaf; }
    void OnCreate() override;
    void OnLayout() override;

private:
    bool FillsScreen() const;
    void TakeDepth();

    CanvasMode _mode = CanvasMode::Camera;
    float _planeDistance = 1;
    bool _touchable = true, _isDeaf = false;

    BOOST_DESCRIBE_CLASS(Canvas, (SortingGroup), (), (), (_mode, _planeDistance, _touchable))
};

}  // namespace vantrel

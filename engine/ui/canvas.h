#pragma once

#include "engine/render/draw_groups.h"

namespace vantrel {

/// In the world a canvas keeps its own size and place; otherwise it fills the screen.
enum class CanvasMode : uint8_t { Overlay = 0, Camera = 1, World = 2 };
BOOST_DESCRIBE_ENUM(CanvasMode, Overlay, Camera, World)

/// The root of a piece of interface: the screen, a popup, an alert. Its rectangle is 1100 units wide and as high as the
/// window shows, at least 2400; whatever a wide window shows beside it belongs to the garden.
class Canvas : public SortingGroup {
public:
    static constexpr float Width = 1100, LeastHeight = 2400;
    static constexpr float WorldPerUnit = 0.01f;

    bool IsInTreeOrder() const override { return true; }
    void OnCreate() override;
    void OnLayout() override;

private:
    CanvasMode _mode = CanvasMode::Camera;

    BOOST_DESCRIBE_CLASS(Canvas, (SortingGroup), (), (), (_mode))
};

}  // namespace vantrel

#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace vantrel {

enum class CanvasScaleMode { ConstantPixelSize = 0, ScaleWithScreenSize = 1, ConstantPhysicalSize = 2 };
BOOST_DESCRIBE_ENUM(CanvasScaleMode, ConstantPixelSize, ScaleWithScreenSize, ConstantPhysicalSize)

/// Where the screen has another shape than the resolution that a canvas is drawn for: halfway between both
/// ways to scale it, with more room than was asked for, or with less.
enum class CanvasMatchMode { MatchWidthOrHeight = 0, Expand = 1, Shrink = 2 };
BOOST_DESCRIBE_ENUM(CanvasMatchMode, MatchWidthOrHeight, Expand, Shrink)

/// Lies in a canvas and fills it, with units of its own: what is below it was drawn for another resolution.
class CanvasScaler : public Component {
public:
    /// How large one of its units is among those of the canvas. `pixel` is the size of a pixel there.
    static float ScaleFor(CanvasScaleMode mode, CanvasMatchMode match, Vec2 resolution, Vec2 canvas,
                          float pixel);

    void Set(CanvasScaleMode mode, CanvasMatchMode match, Vec2 resolution);
    void OnLayout() override;

private:
    CanvasScaleMode _scaleMode = CanvasScaleMode::ScaleWithScreenSize;
    CanvasMatchMode _screenMatchMode = CanvasMatchMode::Expand;
    Vec2 _referenceResolution{2048, 1024};

    BOOST_DESCRIBE_CLASS(CanvasScaler, (Component), (), (),
                         (_scaleMode, _screenMatchMode, _referenceResolution))
};

}  // namespace vantrel

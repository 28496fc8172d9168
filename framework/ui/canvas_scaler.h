#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace vantrel {

enum class CanvasScaleMode { ConstantPixelSize = 0, ScaleWithScreenSize = 1, ConstantPhysicalSize = 2 };
BOOST_DESCRIBE_ENUM(CanvasScaleMode, ConstantPixelSize, ScaleWithScreenSize, ConstantPhysicalSize)

/// What counts where the screen has another shape than the one that was drawn for: both directions equally,
/// or the one that leaves more room than was asked for, or the one that leaves less.
enum class CanvasMatchMode { MatchWidthOrHeight = 0, Expand = 1, Shrink = 2 };
BOOST_DESCRIBE_ENUM(CanvasMatchMode, MatchWidthOrHeight, Expand, Shrink)

/// Fills the canvas that it lies in with units of its own, for what was drawn for another resolution.
class CanvasScaler : public Component {
public:
    void Set(CanvasScaleMode mode, CanvasMatchMode match, Vec2 resolution);
    void OnLayout() override;

private:
    /// How large one of its units is among those of the canvas.
    float ScaleWithin(Vec2 canvas) const;

    CanvasScaleMode _scaleMode = CanvasScaleMode::ScaleWithScreenSize;
    CanvasMatchMode _screenMatchMode = CanvasMatchMode::Expand;
    Vec2 _referenceResolution{2048, 1024};

    BOOST_DESCRIBE_CLASS(CanvasScaler, (Component), (), (),
                         (_scaleMode, _screenMatchMode, _referenceResolution))
};

}  // namespace vantrel

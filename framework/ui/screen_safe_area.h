#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace vantrel {

/// Keeps its rectangle clear of the notches and round corners of the screen.
class ScreenSafeArea : public Component {
public:
    enum class Modes { All = 0, Horizontal = 1, Vertical = 2 };
    BOOST_DESCRIBE_NESTED_ENUM(Modes, All, Horizontal, Vertical)

    /// What remains of the screen, all in pixels. Symmetric margins count the wider of left and right for
    /// both; an aspect ratio above 0 narrows the rest to it.
    static Box Fit(Box safe, Vec2 screen, Modes mode, bool isSymmetric, float aspectRatio);

    void OnLayout() override;

private:
    Modes _mode = Modes::All;
    bool _symmetricSafezoneMargins = true;
    float _aspectRatio = 0;  ///< width by height; 0 for no limit

    BOOST_DESCRIBE_CLASS(ScreenSafeArea, (Component), (), (),
                         (_mode, _symmetricSafezoneMargins, _aspectRatio))
};

}  // namespace vantrel

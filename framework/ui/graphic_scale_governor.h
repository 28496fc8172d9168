#pragma once

#include <vector>

#include "engine/animation/tween.h"
#include "engine/scene/links.h"

namespace vantrel {

/// Scales a button under the finger. Effects work with a factor on the scale that things had at first, and a
/// new one ends the one before, so that nothing adds up.
class GraphicScaleGovernor {
public:
    /// What is scaled: the whole; the whole but for the targets, which keep their size; or the targets alone.
    enum class Mode { ScaleRoot = 0, ScaleRootCounterScaleTargets = 1, ScaleTargetsOnly = 2 };
    BOOST_DESCRIBE_NESTED_ENUM(Mode, ScaleRoot, ScaleRootCounterScaleTargets, ScaleTargetsOnly)

    void Init(SceneObject& root);
    void StartHoverScale(Vec2 factor, Ease ease, float seconds);
    /// Lets the button give way and swing back.
    void StartPunchScale(Vec2 amplitude, float seconds);
    void SetInitialScale();

    bool IsEnabledHoverScale() const { return _isEnabledHoverScale; }
    void EnableHoverScale(bool isEnabled) { _isEnabledHoverScale = isEnabled; }

private:
    void SetTweenScale(Vec2 factor);

    bool _isEnabledHoverScale = true;
    Mode _mode = Mode::ScaleRoot;
    std::vector<Ref<SceneObject>> _targets;

    Ref<SceneObject> _root;
    Vec2 _rootInitialScale{1, 1}, _tweenScale{1, 1};
    std::vector<Vec2> _targetsInitialScales;
    TweenPtr _tween;

    BOOST_DESCRIBE_CLASS(GraphicScaleGovernor, (), (), (), (_isEnabledHoverScale, _mode, _targets))
};

}  // namespace vantrel

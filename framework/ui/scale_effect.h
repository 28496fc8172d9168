#pragma once

#include <vector>

#include "engine/animation/tween.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

/// Scales a button under the finger. Effects work with a factor on the scale that the object had at first,
/// and a new one ends the one before, so that nothing adds up.
class ScaleEffect {
public:
    void Init(SceneObject& target);
    void ScaleTo(Vec2 factor, Ease ease, float seconds);
    /// Gives way and swings back.
    void Punch(Vec2 amplitude, float seconds);
    void Reset();

private:
    void SetFactor(Vec2 factor);

    Ref<SceneObject> _target;
    Vec2 _initialScale{1, 1}, _factor{1, 1};
    TweenPtr _tween;
};

}  // namespace vantrel

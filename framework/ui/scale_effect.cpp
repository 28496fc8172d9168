/*
 * Drives an object's scale through one factor, multiplied onto the scale that Init stored, so Init
 * has to come first. Tweens write the factor through SetFactor, which keeps it and the object in
 * step.
 */
#include "framework/ui/scale_effect.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"

namespace vantrel {

void ScaleEffect::Init(SceneObject& target) {
    _target = target;
    _initialScale = target.LocalScale();
}

void ScaleEffect::SetFactor(Vec2 factor) {
    _factor = factor;
    if (_target) _target->SetLocalScale(_initialScale * factor);
}

void ScaleEffect::ScaleTo(Vec2 factor, Ease ease, float seconds) {
    if (_tween) _tween->Complete();
    if (!_target) return;
    _tween = _target->GetScene().Engine().tweens->To<Vec2>(
        _target.Get(), [this] { return _factor; }, [this](Vec2 value) { SetFactor(value); }, factor, seconds);
    _tween->SetEase(ease)->SetUnscaled();
}

void ScaleEffect::Punch(Vec2 amplitude, float seconds) {
    if (_tween) _tween->Complete();
    if (!_target || seconds <= 0) return;
    // Read only after the earlier tween was ended, since ending it may still change the factor.
    // From a rest of 1, an amplitude of -0.1 and a swing of 0.5 give 0.95.
    const Vec2 rest = _factor;
    _tween = _target->GetScene().Engine().tweens->Start(
        _target.Get(), seconds, {}, [this, amplitude, rest](float progress) {
            SetFactor(rest + amplitude * Tweens::Swing(progress, 10, 1));
        });
    _tween->SetEase(Ease::Linear)->SetUnscaled();
}

void ScaleEffect::Reset() {
    if (_tween) _tween->Kill();
    SetFactor({1, 1});
}

}  // namespace vantrel

/*
 * Lets views come and go by fade, scale, animator, clip, tint or sound. Fade, scale and tint hand
 * a tween and its end callback to Run; the animator is polled in OnLateUpdate, and the clip player
 * reports its own end. Animator, clip and tint call back at once when they have nothing to play,
 * and sound does so without waiting for the sound to finish.
 */
#include "framework/ui/transitions.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"

namespace vantrel {

CanvasGroup& FadeTransition::Group() {
    if (!_canvasGroup) _canvasGroup = Object().Get<CanvasGroup>();
    if (!_canvasGroup) _canvasGroup = Object().Add<CanvasGroup>();
    return *_canvasGroup;
}

void FadeTransition::In(std::function<void()> onCompleted) {
    CanvasGroup& group = Group();
    // An earlier Out must be stopped first, or its end would deactivate the object while it fades
    // in.
    _tweens.KillTweensForTarget(group);
    Object().SetActive(true);
    group.SetAlpha(0);
    group.SetInteractable(_isActiveInTransition);
    Run(Engine().tweens->Fade(group, 1, _animateTime)->SetEase(_curveIn), [this, onCompleted] {
        if (_canvasGroup) _canvasGroup->SetInteractable(true);
        Call(onCompleted);
    });
}

void FadeTransition::Out(std::function<void()> onCompleted) {
    CanvasGroup& group = Group();
    _tweens.KillTweensForTarget(group);
    group.SetInteractable(_isActiveInTransition);
    Run(Engine().tweens->Fade(group, 0, _animateTime)->SetEase(_curveOut), [this, onCompleted] {
        // The object is hidden before the callback, which may therefore show it again.
        Object().SetActive(false);
        Call(onCompleted);
    });
}

SceneObject& ScaleTransition::Target() {
    if (!_target) _target = Object();
    // The scale is read once, before In changes it. From an original of 2 and a start of 0.5, In
    // begins at 1; reading again then would make the next start 0.5.
    if (!_isInited) {
        _isInited = true;
        _originalLocalScale = _target->LocalScale();
    }
    return *_target;
}

void ScaleTransition::ScaleTo(Vec2 scale, float seconds, Ease ease, const Curve& curve,
                              std::function<void()> onCompleted) {
    KillTweens();
    Run(Engine().tweens->Scale(Target(), _originalLocalScale * scale, seconds)->SetEase(ease)->SetEase(curve),
        std::move(onCompleted));
}

void ScaleTransition::In(std::function<void()> onCompleted) {
    PlaySound("sfx_Popup_In");
    Target().SetLocalScale(_originalLocalScale * _startScale);
    ScaleTo(_targetScale, _animateTime, _easeIn, _curveIn, std::move(onCompleted));
}

void ScaleTransition::Out(std::function<void()> onCompleted) {
    PlaySound("sfx_Popup_Out");
    // An out time of 0 or less falls back to the time used for coming in.
    ScaleTo(_startScale, _outTime > 0 ? _outTime : _animateTime, _easeOut, _curveOut, std::move(onCompleted));
}

void AnimatorTransition::Play(const char* state, std::function<void()> onCompleted) {
    if (!_animator) _animator = Object().Get<Animator>();
    if (!_animator || !IsActive()) return Call(onCompleted);
    _onCompleted = std::move(onCompleted);
    _isPlaying = true;
    _animator->SetEnabled(true);
    if (_triggerType == AnimatorTriggerType::BoolTrigger)
        _animator->SetBool(state, true);
    else
        _animator->SetTrigger(state);
}

void AnimatorTransition::OnLateUpdate() {
    if (!_isPlaying) return;
    // A lost or inactive animator counts as finished, so the callback is not left waiting.
    // Otherwise the state must have played through once, with no blend under way.
    const bool isOver = !_animator || !_animator->IsActive() ||
                        (!_animator->IsInTransition() && _animator->NormalizedTime() >= 1);
    if (isOver) End();
}

void AnimatorTransition::OnDisable() {
    // Being disabled midway ends the transition here, while a component that is gone stays silent.
    if (_isPlaying && !IsGone()) End();
}

void AnimatorTransition::End() {
    _isPlaying = false;
    // The callback is moved out and the flag cleared before the call, so that the callback can
    // start another Play without losing its new values.
    Call(std::exchange(_onCompleted, {}));
}

void LegacyAnimationTransition::Play(const std::string& clip, std::function<void()> onCompleted) {
    if (clip.empty() || !IsActive()) return Call(onCompleted);
    if (!_animation) _animation = Object().Get<ClipPlayer>();
    if (!_animation) _animation = Object().Add<ClipPlayer>();
    _animation->OnEnd({});  // overtaken, it calls nobody
    _animation->Play(clip);
    // Set after Play, so that it belongs to the new clip; the reference is checked because this
    // component may be gone by then.
    _animation->OnEnd([self = Ref(this), onCompleted = std::move(onCompleted)] {
        if (self) Call(onCompleted);
    });
}

void ImageColorTransition::Tint(Color from, Color to, std::function<void()> onCompleted) {
    if (!_image) _image = Object().Get<Drawable>();
    if (!_image) return Call(onCompleted);
    // The old tween is stopped before the start colour is set, so that it cannot overwrite it.
    KillTweens();
    _image->SetColor(from);
    Run(Engine().tweens->Tint(*_image, to, _duration)->SetEase(_ease), std::move(onCompleted));
}

void SoundTransition::In(std::function<void()> onCompleted) {
    PlaySound(_inSound, _inSoundDelay);
    Call(onCompleted);
}

void SoundTransition::Out(std::function<void()> onCompleted) {
    PlaySound(_outSound, _outSoundDelay);
    Call(onCompleted);
}

}  // namespace vantrel

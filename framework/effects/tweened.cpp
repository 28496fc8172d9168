#include "framework/effects/tweened.h"

#include <algorithm>

#include "engine/animation/clip_properties.h"
#include "engine/base/lower_case.h"
#include "engine/scene/scene.h"

namespace vantrel {

namespace {

bool IsSameName(std::string_view a, std::string_view b) { return LowerCase(a) == LowerCase(b); }

}  // namespace

float SecondsIn(std::string_view argument) { return std::strtof(std::string(argument).c_str(), nullptr); }

const TweenCanvasGroup::State* TweenCanvasGroup::FirstOrDefaultState(std::string_view name) const {
    const auto found =
        std::ranges::find_if(_states, [&](const State& state) { return IsSameName(state.Name, name); });
    return found == _states.end() ? nullptr : &*found;
}

void TweenCanvasGroup::TweenToState(std::string_view name) {
    const State* state = FirstOrDefaultState(name);
    if (!state || IsGone() || !_target) return;
    if (_tween) _tween->Kill();
    CallListeners(state->Events.OnStartTween);
    _tween = Engine().tweens->Fade(*_target, state->Alpha, state->Duration)->SetEase(state->Ease);
    _tween->SetOwner(*this)->OnComplete([this, state] {
        _tween = nullptr;
        const std::string reached = state->Name;
        CallListeners(state->Events.OnFinishTween);
        OnStateCompleted.Raise(reached);
    });
}

void TweenCanvasGroup::SetState(std::string_view name) {
    const State* state = FirstOrDefaultState(name);
    if (!state || IsGone() || !_target) return;
    _target->SetAlpha(state->Alpha);
    CallListeners(state->Events.OnSetState);
    OnStateCompleted.Raise(state->Name);
}

void TweenCanvasGroup::OnDestroy() {
    if (const TweenPtr running = std::exchange(_tween, nullptr)) running->Complete();
}

void TweenRotate::Rotate() {
    if (IsGone()) return;
    _tweens.KillAllTweens();
    CallListeners(_events.OnStart);
    _tweens.Register(Engine()
                         .tweens->RotateBy(Object(), _rotateValue, _duration)
                         ->SetEase(_ease)
                         ->SetLoops(-1, _loopType == LoopType::Yoyo)
                         ->OnComplete([this] { CallListeners(_events.OnComplete); }));
}

void TweenScaleandFade::OnEnable() {
    for (const auto& image : _image) {
        if (image) image->SetAlpha(0);
    }
    for (const auto& group : _canvasAlpha) {
        if (group) group->SetAlpha(0);
    }
    Object().SetLocalScale(_startValue);
    Scale();
}

void TweenScaleandFade::Scale() {
    if (IsGone()) return;
    _tweens.KillAllTweens();
    CallListeners(_events.OnStart);
    vantrel::Tweens& tweens = *Engine().tweens;
    _tweens.Register(tweens.Scale(Object(), _scaleValue, _duration)
                         ->SetEase(_ease)
                         ->SetLoops(_loops, _loopType == LoopType::Yoyo)
                         ->SetDelay(_delay)
                         ->OnComplete([this] { CallListeners(_events.OnComplete); }));
    const auto fade = [this](const TweenPtr& tween) {
        _tweens.Register(tween->SetEase(_ease)
                             ->SetLoops(_fadeLoops, _fadeLoopstype == LoopType::Yoyo)
                             ->SetDelay(_fadeDelay));
    };
    for (const auto& image : _image) {
        if (image) fade(tweens.Fade(*image, _fadeEndValue, _fadeDuration));
    }
    for (const auto& group : _canvasAlpha) {
        if (group) fade(tweens.Fade(*group, _fadeEndValue, _fadeDuration));
    }
}

TweenPtr ShaderControl::Tween(const ShaderEffect& effect, float from, float to, float seconds) {
    auto* image = Object().Get<Image>();
    return Engine().tweens->Start(this, seconds, {}, [&effect, image, from, to](float progress) {
        image->GetMaterial().SetFloat(effect.ShaderParamName, from + (to - from) * progress);
    });
}

void ShaderControl::TweenShaderEffect(std::string_view effectName) {
    const auto found = std::ranges::find(_shaderEffects, effectName, &ShaderEffect::EffectName);
    auto* image = Object().Get<Image>();
    if (found == _shaderEffects.end() || IsGone() || !image) return;
    ShaderEffect& effect = *found;
    if (effect.Tween) effect.Tween->Kill();
    image->SetMaterial(effect.Mat);
    CallListeners(effect.OnTweenStart);
    effect.Tween = Tween(effect, effect.Start, effect.End, effect.Time);
    effect.Tween->SetEase(Ease::Linear)
        ->SetEase(effect.Curve)
        ->OnUpdate([&effect] { CallListeners(effect.OnTweenUpdate); })
        ->OnComplete([&effect] { CallListeners(effect.OnTweenEnd); });
}

void ShaderControl::Hide(float transitionTime) {
    KillAllTweens();
    if (IsGone() || !Object().Get<Image>()) return;
    for (ShaderEffect& effect : _shaderEffects) {
        effect.Tween =
            Tween(effect, effect.End, effect.Start, transitionTime > 0 ? transitionTime : effect.Time);
    }
}

void ShaderControl::KillAllTweens() {
    for (ShaderEffect& effect : _shaderEffects) {
        if (const TweenPtr tween = std::exchange(effect.Tween, nullptr)) tween->Kill();
    }
}

void SimpleShaderControl::OnLateUpdate() {
    if (_objectToAnimate) _objectToAnimate->GetMaterial().SetFloat(_valueName, _valueScale);
}

void ShaderAnimationController::OnLateUpdate() {
    auto* image = Object().Get<Image>();
    if (!image) return;
    const std::pair<const std::string&, float> values[] = {
        {_param1Name, _param1Value}, {_param2Name, _param2Value}, {_param3Name, _param3Value}};
    for (const auto& [name, value] : values) {
        if (!name.empty()) image->GetMaterial().SetFloat(name, value);
    }
}

void ShaderAnimationController::CreateMaterialInstance() {
    auto* image = Object().Get<Image>();
    if (!image) return;
    _originalMaterial = image->GetMaterial();
    image->SetMaterial(_mat);
}

void ShaderAnimationController::SetOriginalMaterial() {
    if (auto* image = Object().Get<Image>()) image->SetMaterial(_originalMaterial);
}

template <class T, float T::*Value>
static ClipProperty MovableValue() {
    return {1,
            [](SceneObject& object) {
                const auto* shader = object.Get<T>();
                return ClipValue{shader ? shader->*Value : 0};
            },
            [](SceneObject& object, const ClipValue& value) {
                if (auto* shader = object.Get<T>()) shader->*Value = value[0];
            }};
}

void AddShaderClipProperties() {
    using Shader = ShaderAnimationController;
    AddClipProperty("param1", MovableValue<Shader, &Shader::_param1Value>());
    AddClipProperty("param2", MovableValue<Shader, &Shader::_param2Value>());
    AddClipProperty("param3", MovableValue<Shader, &Shader::_param3Value>());
    AddClipProperty("valueScale", MovableValue<SimpleShaderControl, &SimpleShaderControl::_valueScale>());
}

}  // namespace vantrel

#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/tweens.h"
#include "engine/base/event.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/named_calls.h"
#include "engine/ui/image.h"
#include "framework/ui/tweens_collection.h"

namespace vantrel {

// Motion that a view file says by itself. Events are lists of methods to call by name, and whatever a
// component can do can be called in the same way.

using Listeners = std::vector<NamedListener>;

/// The argument of a call that wants some seconds.
float SecondsIn(std::string_view argument);

/// How it repeats: each time from the start, or back and forth.
enum class LoopType { Restart = 0, Yoyo = 1 };
BOOST_DESCRIBE_ENUM(LoopType, Restart, Yoyo)

/// Fades a group from one named state to another.
class TweenCanvasGroup : public Component, public INamedCalls {
public:
    struct Events {
        Listeners OnStartTween, OnFinishTween, OnSetState;
        BOOST_DESCRIBE_CLASS(Events, (), (OnStartTween, OnFinishTween, OnSetState), (), ())
    };
    struct State {
        std::string Name;
        float Duration = 0, Alpha = 1;
        vantrel::Ease Ease = vantrel::Ease::OutQuad;
        TweenCanvasGroup::Events Events;
        BOOST_DESCRIBE_CLASS(State, (), (Name, Duration, Alpha, Ease, Events), (), ())
    };

    /// Raised with the name of the state that has been reached.
    Event<const std::string&> OnStateCompleted;

    /// Fades to a state, whose name counts in any letter case. Nothing happens for one that is not there. A
    /// fade that is overtaken ends without a word.
    void TweenToState(std::string_view name);
    void SetState(std::string_view name);

    std::vector<NamedMethod> NamedMethods() override {
        return {{"TweenToState", [this](std::string_view state) { TweenToState(state); }},
                {"SetState", [this](std::string_view state) { SetState(state); }}};
    }
    void OnDestroy() override;

private:
    const State* FirstOrDefaultState(std::string_view name) const;

    Ref<CanvasGroup> _target;
    std::vector<State> _states;
    TweenPtr _tween;

    BOOST_DESCRIBE_CLASS(TweenCanvasGroup, (Component), (), (), (_target, _states))
};

/// Turns its object for ever, as long as it is switched on.
class TweenRotate : public Component, public INamedCalls {
public:
    void Rotate();

    void OnEnable() override { Rotate(); }
    void OnDisable() override { _tweens.KillAllTweens(); }
    std::vector<NamedMethod> NamedMethods() override {
        return {{"Rotate", [this] { Rotate(); }}};
    }

private:
    struct Events {
        Listeners OnStart, OnComplete;
        BOOST_DESCRIBE_CLASS(Events, (), (OnStart, OnComplete), (), ())
    };

    float _rotateValue = 360;  ///< degrees, anticlockwise
    float _duration = 1;
    Ease _ease = Ease::Linear;
    LoopType _loopType = LoopType::Restart;
    Events _events;
    TweensCollection _tweens;

    BOOST_DESCRIBE_CLASS(TweenRotate, (Component), (), (),
                         (_rotateValue, _duration, _ease, _loopType, _events))
};

/// Lets its object grow while pictures and groups fade in, anew each time that it is switched on.
class TweenScaleandFade : public Component, public INamedCalls {
public:
    void Scale();

    void OnEnable() override;
    void OnDisable() override { _tweens.KillAllTweens(); }
    std::vector<NamedMethod> NamedMethods() override {
        return {{"Scale", [this] { Scale(); }}};
    }

private:
    struct Events {
        Listeners OnStart, OnComplete;
        BOOST_DESCRIBE_CLASS(Events, (), (OnStart, OnComplete), (), ())
    };

    Vec2 _startValue{0, 0}, _scaleValue{1, 1};
    float _duration = 0.5f, _delay = 0;
    Curve _ease;
    LoopType _loopType = LoopType::Restart, _fadeLoopstype = LoopType::Restart;
    int _loops = 1, _fadeLoops = 1;
    std::vector<Ref<Image>> _image;
    std::vector<Ref<CanvasGroup>> _canvasAlpha;
    float _fadeDelay = 0, _fadeDuration = 0.5f, _fadeEndValue = 1;
    Events _events;
    TweensCollection _tweens;

    BOOST_DESCRIBE_CLASS(TweenScaleandFade, (Component), (), (),
                         (_startValue, _scaleValue, _duration, _delay, _ease, _loopType, _fadeLoopstype,
                          _loops, _fadeLoops, _image, _canvasAlpha, _fadeDelay, _fadeDuration, _fadeEndValue,
                          _events))
};

/// Changes how its image is drawn, by the names of effects.
class ShaderControl : public Component, public INamedCalls {
public:
    struct ShaderEffect {
        static constexpr bool hasUnsavedFields = true;
        std::string EffectName, ShaderParamName;
        Material Mat;
        float Start = 0, End = 1, Time = 1;
        vantrel::Curve Curve;
        Listeners OnTweenStart, OnTweenUpdate, OnTweenEnd;
        TweenPtr Tween;
        BOOST_DESCRIBE_CLASS(ShaderEffect, (),
                             (EffectName, ShaderParamName, Mat, Start, End, Time, Curve, OnTweenStart,
                              OnTweenUpdate, OnTweenEnd),
                             (), ())
    };

    /// Begins an effect. Of two with the same name the first one counts.
    void TweenShaderEffect(std::string_view effectName);
    /// Brings all effects back to their start, each in its own time when `transitionTime` is 0.
    void Hide(float transitionTime = 0);
    void KillAllTweens();

    std::vector<NamedMethod> NamedMethods() override {
        return {{"TweenShaderEffect", [this](std::string_view effect) { TweenShaderEffect(effect); }},
                {"Hide", [this](std::string_view seconds) { Hide(SecondsIn(seconds)); }},
                {"KillAllTweens", [this] { KillAllTweens(); }}};
    }
    void OnDestroy() override { KillAllTweens(); }

private:
    TweenPtr Tween(const ShaderEffect& effect, float from, float to, float seconds);

    std::vector<ShaderEffect> _shaderEffects;

    BOOST_DESCRIBE_CLASS(ShaderControl, (Component), (), (), (_shaderEffects))
};

/// Writes a value into how another object is drawn, in each frame. Clips move it as "valueScale".
class SimpleShaderControl : public Component {
public:
    float _valueScale = 0;

    void OnLateUpdate() override;

private:
    Ref<Drawable> _objectToAnimate;
    std::string _valueName;

    BOOST_DESCRIBE_CLASS(SimpleShaderControl, (Component), (_valueScale), (), (_objectToAnimate, _valueName))
};

/// Writes up to three values into how its image is drawn, in each frame. Clips move them as "param1" to
/// "param3".
class ShaderAnimationController : public Component, public INamedCalls {
public:
    float _param1Value = 0, _param2Value = 0, _param3Value = 0;

    /// Draws the image as `_mat` says, and then again as before.
    void CreateMaterialInstance();
    void SetOriginalMaterial();

    void OnLateUpdate() override;
    std::vector<NamedMethod> NamedMethods() override {
        return {{"CreateMaterialInstance", [this] { CreateMaterialInstance(); }},
                {"SetOriginalMaterial", [this] { SetOriginalMaterial(); }}};
    }

private:
    Material _mat, _originalMaterial;
    std::string _param1Name, _param2Name, _param3Name;

    BOOST_DESCRIBE_CLASS(ShaderAnimationController, (Component), (_param1Value, _param2Value, _param3Value),
                         (), (_mat, _param1Name, _param2Name, _param3Name))
};

/// Lets clips move the values of the two classes above.
void AddShaderClipProperties();

}  // namespace vantrel

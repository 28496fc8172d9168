#pragma once

#include "engine/render/sprite_renderer.h"
#include "framework/effects/tweened.h"

namespace vantrel {

// Small things that move or shake by themselves, for view files. They follow the game's time and end with
// their object.

/// Shows one picture after the other.
class FlipBook : public Component {
public:
    void OnStart() override;
    void OnUpdate() override;

private:
    void ShowFrame();

    std::vector<const Sprite*> flipbookFrames;
    int currentFrame = 0;
    float flipbookRate = 24;  ///< pictures a second
    bool loop = true;         ///< or it stays on the last one
    Ref<Image> _image;
    float _shownFor = 0;

    BOOST_DESCRIBE_CLASS(FlipBook, (Component), (), (), (flipbookFrames, currentFrame, flipbookRate, loop))
};

/// Plays a clip on its object once, and scales it from key to key meanwhile. Each key counts as much as the
/// curve says for its moment.
class AttachAnimationToObject : public Component {
public:
    void OnStart() override;

private:
    std::string animationClip;
    std::vector<Vec2> scaleKeyframes;
    std::vector<float> timeKeyframes;  ///< seconds
    Curve animationCurve;

    BOOST_DESCRIBE_CLASS(AttachAnimationToObject, (Component), (), (),
                         (animationClip, scaleKeyframes, timeKeyframes, animationCurve))
};

/// Lets its object, or another one, shake when it is told to.
class ScreenShakeUI : public Component, public INamedCalls {
public:
    void StartShake();
    std::vector<NamedMethod> NamedMethods() override {
        return {{"StartShake", [this] { StartShake(); }}};
    }

private:
    Ref<SceneObject> canvasRectTransform;  ///< what shakes; without it the object itself
    float shakeDuration = 0.5f, shakeMagnitude = 10, _delay = 0;
    TweensCollection _tweens;

public:
    static constexpr FieldNote fieldNotes[] = {{"canvasRectTransform", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(ScreenShakeUI, (Component), (), (),
                         (canvasRectTransform, shakeDuration, shakeMagnitude, _delay))
};

/// Moves its object to another one's place, unless something else moves it already.
class Tween_MoveTo : public Component {
public:
    void OnStart() override;

private:
    Ref<SceneObject> targetPosition;
    float moveDuration = 1;
    Ease _ease = Ease::OutQuad;
    LoopType _loop = LoopType::Restart;
    int _loopCount = 1;

    BOOST_DESCRIBE_CLASS(Tween_MoveTo, (Component), (), (),
                         (targetPosition, moveDuration, _ease, _loop, _loopCount))
};

/// Glides to the side and back, for ever.
class TweenMoveX : public Component {
public:
    void OnStart() override;

private:
    float moveAmount = 500, duration = 2;
    Ease easeType = Ease::Linear;
    LoopType loopType = LoopType::Yoyo;

    BOOST_DESCRIBE_CLASS(TweenMoveX, (Component), (), (), (moveAmount, duration, easeType, loopType))
};

/// Jumps once to a random place within bounds.
class DoJump : public Component {
public:
    void OnStart() override;

private:
    int _minX = 0, _minY = 0, _maxX = 0, _maxY = 0;  ///< the upper bounds are never reached
    float _jumpIntensity = 5, _jumpDuration = 0.5f, _jumpDelay = 0;
    Curve _jumpCurve;
    bool _isJumping = false;

    BOOST_DESCRIBE_CLASS(DoJump, (Component), (), (),
                         (_minX, _minY, _maxX, _maxY, _jumpIntensity, _jumpDuration, _jumpDelay, _jumpCurve,
                          _isJumping))
};

/// A leaf that appears, sinks and fades, again and again.
class TweenMoveFade : public Component {
public:
    void OnStart() override;

private:
    void Appear();

    float fadeInDuration = 1, moveDistance = 1, moveDuration = 1, fadeOutDelay = 2, fadeOutDuration = 1,
          rotationDuration = 1, startDelay = 2;
    Vec3 _originalPosition;
    TweensCollection _tweens;

    BOOST_DESCRIBE_CLASS(TweenMoveFade, (Component), (), (),
                         (fadeInDuration, moveDistance, moveDuration, fadeOutDelay, fadeOutDuration,
                          rotationDuration, startDelay))
};

/// Leaves faint copies of its sprite where it has just been.
class ShadowTrail : public Component {
public:
    void OnStart() override;
    void OnLateUpdate() override;
    void OnDisable() override { HideAll(); }
    void OnDestroy() override;

private:
    struct Shadow {
        SpriteRenderer* sprite;  ///< lives as long as the pool
        float secondsLeft = 0;
    };

    void Place(Shadow& shadow);
    void HideAll();

    bool isShadowTrailActive = false;
    int maxNumberOfObjectsInPool = 30;
    float shadowTrailDestroyTime = 0.275f, shadowStartingAlpha = 0.25f;
    Ref<SpriteRenderer> _mySpriteRenderer;
    Ref<SceneObject> _shadowsParent;  ///< a root of its own, so that the shadows stay where they are
    std::vector<Shadow> _shadowObjectPool;

    BOOST_DESCRIBE_CLASS(ShadowTrail, (Component), (), (),
                         (isShadowTrailActive, maxNumberOfObjectsInPool, shadowTrailDestroyTime,
                          shadowStartingAlpha))
};

/// Lets the phone vibrate, for a moment that it knows or for so many milliseconds.
class Vibrate : public Component, public INamedCalls {
public:
    void Run() const;
    void OnStart() override {
        if (_vibrateOnAwake) Run();
    }
    std::vector<NamedMethod> NamedMethods() override {
        return {{"Run", [this] { Run(); }}};
    }

private:
    int64_t _ms = 0;
    bool _vibrateOnAwake = false, _usePreset = false;
    std::string _preset;

    BOOST_DESCRIBE_CLASS(Vibrate, (Component), (), (), (_ms, _vibrateOnAwake, _usePreset, _preset))
};

/// Puts the buttons that are there in rows of two; an odd last one stands in the middle below.
class ButtonsLayoutView : public Component {
public:
    void RecalculateLayout();
    void OnStart() override { RecalculateLayout(); }

private:
    std::vector<Ref<SceneObject>> _buttons;
    float _horizontalPadding = 80, _verticalPadding = 64;
    bool _horizontalDynamicSize = false, _verticalDynamicSize = false;  ///< the object follows its buttons

    BOOST_DESCRIBE_CLASS(ButtonsLayoutView, (Component), (), (),
                         (_buttons, _horizontalPadding, _verticalPadding, _horizontalDynamicSize,
                          _verticalDynamicSize))
};

/// Bends the label on its object along a curve: the letters follow it up and down, and lean with it.
class WarpText : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    Curve VertexCurve{{{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 0}}};
    float CurveScale = 1;

    BOOST_DESCRIBE_CLASS(WarpText, (Component), (), (), (VertexCurve, CurveScale))
};

/// Lets the letters of the label on its object go up and down, each a little after the one before it.
class WaveText : public Component {
public:
    void OnEnable() override;
    void OnDisable() override;

private:
    float _waveAmplitude = 5;  ///< in canvas units
    float _waveFrequency = 5;  ///< ups and downs in each round
    float _waveOffset = 0.3f;  ///< from one letter to the next, in radians
    float _waveDuration = 1;   ///< of a round, in seconds

    BOOST_DESCRIBE_CLASS(WaveText, (Component), (), (),
                         (_waveAmplitude, _waveFrequency, _waveOffset, _waveDuration))
};

}  // namespace vantrel

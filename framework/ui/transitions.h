#pragma once

#include <string>

#include "engine/animation/animator.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/links.h"
#include "framework/ui/transition.h"

namespace vantrel {

/// Fades a group in and out; out, the object is switched off before anybody is told. It follows its curves,
/// where it has some.
class FadeTransition : public Transition {
public:
    void In(std::function<void()> onCompleted) override;
    void Out(std::function<void()> onCompleted) override;

private:
    CanvasGroup& Group();

    float _animateTime = 1;
    bool _isActiveInTransition = false;  ///< whether it can be touched meanwhile
    Ref<CanvasGroup> _canvasGroup;
    Curve _curveIn, _curveOut;

public:
    static constexpr FieldNote fieldNotes[] = {{"_canvasGroup", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(FadeTransition, (Transition), (), (),
                         (_animateTime, _isActiveInTransition, _canvasGroup, _curveIn, _curveOut))
};

/// Grows out of a point with the sound of a popup, and shrinks back. All scales are relative to the one that
/// the target had at first. A curve counts before its ease. What goes may be quicker than what comes.
class ScaleTransition : public Transition {
public:
    void In(std::function<void()> onCompleted) override;
    void Out(std::function<void()> onCompleted) override;

private:
    SceneObject& Target();
    void ScaleTo(Vec2 scale, float seconds, Ease ease, const Curve& curve, std::function<void()> onCompleted);

    Ref<SceneObject> _target;
    Vec2 _startScale{0, 0}, _targetScale{1, 1};
    Ease _easeIn = Ease::OutBack, _easeOut = Ease::InBack;
    Curve _curveIn, _curveOut;
    float _animateTime = 0.35f;
    float _outTime = 0;  ///< none for the same
    Vec2 _originalLocalScale;
    bool _isInited = false;

public:
    static constexpr FieldNote fieldNotes[] = {{"_target", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(ScaleTransition, (Transition), (), (),
                         (_target, _startScale, _targetScale, _easeIn, _easeOut, _curveIn, _curveOut,
                          _animateTime, _outTime))
};

enum class AnimatorTriggerType { Trigger = 0, BoolTrigger = 1 };
BOOST_DESCRIBE_ENUM(AnimatorTriggerType, Trigger, BoolTrigger)

/// Plays the animator's states "In" and "Out". Where nothing can be seen it is over at once.
class AnimatorTransition : public Transition {
public:
    void In(std::function<void()> onCompleted) override { Play("In", std::move(onCompleted)); }
    void Out(std::function<void()> onCompleted) override { Play("Out", std::move(onCompleted)); }
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    void End();
    void Play(const char* state, std::function<void()> onCompleted);

    AnimatorTriggerType _triggerType = AnimatorTriggerType::Trigger;
    Ref<Animator> _animator;
    std::function<void()> _onCompleted;
    bool _isPlaying = false;

public:
    static constexpr FieldNote fieldNotes[] = {{"_animator", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(AnimatorTransition, (Transition), (), (), (_triggerType, _animator))
};

/// Plays one clip to come and another one to go, without an animator. Where there is no clip it is over at
/// once.
class LegacyAnimationTransition : public Transition {
public:
    void In(std::function<void()> onCompleted) override { Play(_transitionIn, std::move(onCompleted)); }
    void Out(std::function<void()> onCompleted) override { Play(_transitionOut, std::move(onCompleted)); }

private:
    void Play(const std::string& clip, std::function<void()> onCompleted);

    Ref<ClipPlayer> _animation;
    std::string _transitionIn, _transitionOut;

public:
    static constexpr FieldNote fieldNotes[] = {{"_animation", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(LegacyAnimationTransition, (Transition), (), (),
                         (_animation, _transitionIn, _transitionOut))
};

class ImageColorTransition : public Transition {
public:
    void In(std::function<void()> onCompleted) override {
        Tint(_fromColor, _toColor, std::move(onCompleted));
    }
    void Out(std::function<void()> onCompleted) override {
        Tint(_toColor, _fromColor, std::move(onCompleted));
    }

private:
    void Tint(Color from, Color to, std::function<void()> onCompleted);

    Ref<Drawable> _image;
    Color _fromColor, _toColor;
    float _duration = 0.5f;
    Ease _ease = Ease::Linear;

public:
    static constexpr FieldNote fieldNotes[] = {{"_image", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(ImageColorTransition, (Transition), (), (),
                         (_image, _fromColor, _toColor, _duration, _ease))
};

/// Is over at once; the sound goes on by itself.
class SoundTransition : public Transition {
public:
    void In(std::function<void()> onCompleted) override;
    void Out(std::function<void()> onCompleted) override;

private:
    std::string _inSound, _outSound;
    float _inSoundDelay = 0, _outSoundDelay = 0;

    BOOST_DESCRIBE_CLASS(SoundTransition, (Transition), (), (),
                         (_inSound, _outSound, _inSoundDelay, _outSoundDelay))
};

}  // namespace vantrel

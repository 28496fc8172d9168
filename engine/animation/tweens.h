#pragma once

#include <functional>
#include <vector>

#include "engine/animation/tween.h"
#include "engine/base/math.h"

namespace vantrel {

class CanvasGroup;
class Clock;
class Drawable;
class Random;
class SceneObject;

/// Starts tweens and moves them on, once a frame.
class Tweens {
public:
    Tweens(const Clock& clock, Random& random) : _clock(clock), _random(random) {}

    /// Places in the world, in the parent's space, or from the anchors.
    TweenPtr Move(SceneObject& object, Vec3 to, float seconds);
    TweenPtr MoveLocal(SceneObject& object, Vec3 to, float seconds);
    TweenPtr MoveAnchored(SceneObject& object, Vec2 to, float seconds);
    TweenPtr MoveLocalX(SceneObject& object, float to, float seconds);
    TweenPtr MoveLocalY(SceneObject& object, float to, float seconds);
    /// In an arc, `power` high.
    TweenPtr JumpLocal(SceneObject& object, Vec3 to, float power, float seconds);
    TweenPtr Rotate(SceneObject& object, float toDegrees, float seconds);
    TweenPtr RotateBy(SceneObject& object, float degrees, float seconds);
    TweenPtr Scale(SceneObject& object, Vec2 to, float seconds);
    TweenPtr Scale(SceneObject& object, float to, float seconds) { return Scale(object, Vec2{to, to}, seconds); }
    TweenPtr Resize(SceneObject& object, Vec2 to, float seconds);
    TweenPtr Fade(Drawable& drawable, float to, float seconds);
    TweenPtr Fade(CanvasGroup& group, float to, float seconds);
    TweenPtr Tint(Drawable& drawable, Color to, float seconds);

    /// Trembles around its place and comes to rest there.
    TweenPtr ShakeLocal(SceneObject& object, float seconds, float strength, int vibrato = 10);
    /// Swings around its scale and ends as it was.
    TweenPtr PunchScale(SceneObject& object, Vec2 amplitude, float seconds, int vibrato = 10, float elasticity = 1);

    /// Any value: `get` is asked when the tween begins. `target` says with whom it ends, none for "with nobody".
    template <class T>
    TweenPtr To(const Tracked* target, std::function<T()> get, std::function<void(T)> set, T to, float seconds) {
        auto from = std::make_shared<T>();
        return Start(target, seconds, [from, get = std::move(get)] { *from = get(); },
                     [from, set = std::move(set), to](float progress) { set(Between(*from, to, progress)); });
    }
    /// How a punch of (1, 1) swings, for whoever scales by hand.
    static float Swing(float progress, int vibrato, float elasticity);

    Sequence::Ptr NewSequence(const Tracked* owner);
    /// Does not care how fast the game's time runs. Stops with its owner.
    TweenPtr DelayedCall(const Tracked* owner, float seconds, std::function<void()> callback);
    TweenPtr Start(const Tracked* target, float seconds, std::function<void()> begin, Tween::Step step);

    void KillTarget(const Tracked& target);
    void Update();
    bool IsEmpty() const { return _tweens.empty(); }

private:
    static int64_t Between(int64_t a, int64_t b, float t) {
        return t >= 1 ? b : a + static_cast<int64_t>(static_cast<double>(b - a) * static_cast<double>(t));
    }
    static int Between(int a, int b, float t) { return static_cast<int>(Between(int64_t{a}, int64_t{b}, t)); }
    template <class T>
    static T Between(const T& a, const T& b, float t) {
        return Lerp(a, b, t);
    }

    const Clock& _clock;
    Random& _random;
    std::vector<TweenPtr> _tweens;
};

}  // namespace vantrel

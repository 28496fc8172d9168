#pragma once

#include <functional>
#include <memory_resource>
#include <vector>

#include "engine/animation/sequence.h"
#include "engine/base/math.h"

namespace vantrel {

class CanvasGroup;
class Clock;
class Drawable;
class Random;
class SceneObject;

/// Starts tweens and moves them on, once a frame. A tween that is started meanwhile begins in the next frame.
class Tweens {
public:
    Tweens(const Clock& clock, Random& random) : _clock(clock), _random(random) {}

    /// Move to a place in the world, in the parent's space, or from the anchors.
    TweenPtr Move(SceneObject& object, Vec3 to, float seconds);
    TweenPtr MoveLocal(SceneObject& object, Vec3 to, float seconds);
    TweenPtr MoveAnchored(SceneObject& object, Vec2 to, float seconds);
    TweenPtr MoveLocalX(SceneObject& object, float to, float seconds);
    TweenPtr MoveLocalY(SceneObject& object, float to, float seconds);
    /// Moves in an arc, `power` high.
    TweenPtr JumpLocal(SceneObject& object, Vec3 to, float power, float seconds);
    TweenPtr Rotate(SceneObject& object, float toDegrees, float seconds);
    TweenPtr RotateBy(SceneObject& object, float degrees, float seconds);
    TweenPtr Scale(SceneObject& object, Vec2 to, float seconds);
    TweenPtr Scale(SceneObject& object, float to, float seconds) {
        return Scale(object, Vec2{to, to}, seconds);
    }
    TweenPtr Fade(Drawable& drawable, float to, float seconds);
    TweenPtr Fade(CanvasGroup& group, float to, float seconds);
    TweenPtr Tint(Drawable& drawable, Color to, float seconds);

    /// Lets the object tremble around its place and come to rest there.
    TweenPtr ShakeLocal(SceneObject& object, float seconds, float strength, int vibrato = 10);
    /// Lets the object swing around its scale and end as it was.
    TweenPtr PunchScale(SceneObject& object, Vec2 amplitude, float seconds, int vibrato = 10,
                        float elasticity = 1);

    /// Changes any value: `get` is asked when the tween begins. The tween ends when `target` is gone, if
    /// there is one.
    template <class T, class Get, class Set>
    TweenPtr To(const Tracked* target, Get get, Set set, T to, float seconds) {
        return Change(target, seconds, std::move(get),
                      [set = std::move(set), to](const T& from, float progress) {
                          set(progress == 1 ? to : Between(from, to, progress));
                      });
    }
    /// Makes any motion: `put` gets what `get` gave when the tween began, and how far it has come.
    template <class Get, class Put>
    TweenPtr Change(const Tracked* target, float seconds, Get get, Put put);
    TweenPtr Start(const Tracked* target, float seconds, std::function<void()> begin, Tween::Step step);
    /// The scale at each moment of a punch of (1, 1), for code that sets the scale itself.
    static float Swing(float progress, int vibrato, float elasticity);

    /// A new sequence, linear as a whole unless told otherwise.
    Sequence::Ptr NewSequence(const Tracked* owner);
    /// Calls back after so many seconds, unless the owner has gone by then.
    TweenPtr DelayedCall(const Tracked* owner, float seconds, std::function<void()> callback);

    /// Stops all tweens that change this, and all that belong to it. Their `OnEnd` callbacks come in the next
    /// frame.
    void KillTarget(const Tracked& targetOrOwner);
    void Update();
    bool IsChanging(const Tracked& target) const;
    bool IsEmpty() const { return _tweens.empty(); }

private:
    static int64_t Between(int64_t a, int64_t b, float t) {
        return a + static_cast<int64_t>(static_cast<double>(b - a) * static_cast<double>(t));
    }
    static int Between(int a, int b, float t) { return static_cast<int>(Between(int64_t{a}, int64_t{b}, t)); }
    template <class T>
    static T Between(const T& a, const T& b, float t) {
        return Lerp(a, b, t);
    }

    /// The memory of all tweens. It is used again, since they come and go all the time, and never freed,
    /// since somebody may hold a tween until the program's end.
    static std::pmr::memory_resource& Memory();
    template <class T, class... Args>
    static std::shared_ptr<T> Make(Args&&... args) {
        return std::allocate_shared<T>(std::pmr::polymorphic_allocator<T>(&Memory()),
                                       std::forward<Args>(args)...);
    }
    TweenPtr Add(const TweenPtr& tween, const Tracked* target, float seconds);

    const Clock& _clock;
    Random& _random;
    std::vector<TweenPtr> _tweens;
};

template <class Get, class Put>
TweenPtr Tweens::Change(const Tracked* target, float seconds, Get get, Put put) {
    struct Motion final : Tween {
        Motion(Get&& get, Put&& put) : get(std::move(get)), put(std::move(put)) {}
        void Begin() override { from = get(); }
        void Show(float progress) override { put(from, progress); }

        Get get;
        Put put;
        std::decay_t<decltype(get())> from{};
    };
    return Add(Make<Motion>(std::move(get), std::move(put)), target, seconds);
}

}  // namespace vantrel

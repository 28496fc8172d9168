/*
 * Makes tweens for common changes and moves them all on once a frame. Each maker gives Add a
 * target and a duration, and most pass two functions: one reads the start value when the tween
 * begins, the other writes the value for each step. Update then advances the list, reports ends,
 * and drops what is over or belongs to a sequence.
 */
#include "engine/animation/tweens.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

std::pmr::memory_resource& Tweens::Memory() {
#ifdef VANTREL_CHECKED
    // Reused memory would hide from the checks that a tween is used after its end.
    return *std::pmr::new_delete_resource();
#else
    // Never deleted, so that tweens released while the program shuts down still find their memory.
    // The pool has no lock, so tweens must be made and released on one thread.
    static auto* memory = new std::pmr::unsynchronized_pool_resource;
    return *memory;
#endif
}

TweenPtr Tweens::Add(const TweenPtr& tween, const Tracked* target, float seconds) {
    tween->_target = target;
    // Kept apart from the pointer, which is also null once the target is gone. Without it, a tween
    // that never had a target would look like an orphan.
    tween->_hasTarget = target != nullptr;
    tween->_duration = seconds;
    _tweens.push_back(tween);
    return tween;
}

TweenPtr Tweens::Start(const Tracked* target, float seconds, std::function<void()> begin, Tween::Step step) {
    // Change wants a start value, but here there is none, so a bool stands in and the step ignores
    // it. Both functions may be empty.
    return Change(
        target, seconds, [begin = std::move(begin)] { return begin ? begin(), true : false; },
        [step = std::move(step)](bool, float progress) {
            if (step) step(progress);
        });
}

// The functions hold a plain reference to the object. That works because the object is also the
// target: Update ends the tween, before its next step, when the target is gone.
TweenPtr Tweens::Move(SceneObject& object, Vec3 to, float seconds) {
    return To<Vec3>(
        &object, [&object] { return object.WorldPosition(); },
        [&object](Vec3 place) { object.SetWorldPosition(place); }, to, seconds);
}

TweenPtr Tweens::MoveLocal(SceneObject& object, Vec3 to, float seconds) {
    return To<Vec3>(
        &object, [&object] { return object.LocalPosition(); },
        [&object](Vec3 place) { object.SetLocalPosition(place); }, to, seconds);
}

TweenPtr Tweens::MoveAnchored(SceneObject& object, Vec2 to, float seconds) {
    return To<Vec2>(
        &object, [&object] { return object.AddRect().AnchoredPosition(); },
        [&object](Vec2 place) { object.Rect()->SetAnchoredPosition(place); }, to, seconds);
}

TweenPtr Tweens::MoveLocalX(SceneObject& object, float to, float seconds) {
    return To<float>(
        &object, [&object] { return object.LocalPosition().x; },
        [&object](float x) {
            // Reads the other coordinates at each step, so that MoveLocalX and MoveLocalY can run
            // on one object together.
            const Vec3 place = object.LocalPosition();
            object.SetLocalPosition({x, place.y, place.z});
        },
        to, seconds);
}

TweenPtr Tweens::MoveLocalY(SceneObject& object, float to, float seconds) {
    return To<float>(
        &object, [&object] { return object.LocalPosition().y; },
        [&object](float y) {
            const Vec3 place = object.LocalPosition();
            object.SetLocalPosition({place.x, y, place.z});
        },
        to, seconds);
}

// Adds an arch to the straight way, with its top at half time: with power 2, a quarter of the time
// adds 4 * 2 * 0.25 * 0.75 = 1.5 and half of it adds 2. Linear takes the place of the default
// ease, which would make the jump lopsided.
TweenPtr Tweens::JumpLocal(SceneObject& object, Vec3 to, float power, float seconds) {
    return Change(
               &object, seconds, [&object] { return object.LocalPosition(); },
               [&object, to, power](Vec3 from, float t) {
                   // The end is set exactly, without the rounding of Lerp.
                   Vec3 place = t == 1 ? to : Lerp(from, to, t);
                   place.y += 4 * power * t * (1 - t);
                   object.SetLocalPosition(place);
               })
        ->SetEase(Ease::Linear);
}

TweenPtr Tweens::Rotate(SceneObject& object, float toDegrees, float seconds) {
    return To<float>(
        &object, [&object] { return object.LocalRotation(); },
        [&object](float degrees) { object.SetLocalRotation(degrees); }, toDegrees, seconds);
}

// Counts from the angle at the beginning, so more than one turn is possible: from 30 by 720 passes
// on to 750.
TweenPtr Tweens::RotateBy(SceneObject& object, float degrees, float seconds) {
    return Change(
        &object, seconds, [&object] { return object.LocalRotation(); },
        [&object, degrees](float from, float t) { object.SetLocalRotation(from + degrees * t); });
}

TweenPtr Tweens::Scale(SceneObject& object, Vec2 to, float seconds) {
    return To<Vec2>(
        &object, [&object] { return object.LocalScale(); },
        [&object](Vec2 scale) { object.SetLocalScale(scale); }, to, seconds);
}

// The target is the drawable, not its object, so KillTarget and IsChanging must be given the
// drawable to find this tween. The same goes for the group below and for Tint.
TweenPtr Tweens::Fade(Drawable& drawable, float to, float seconds) {
    return To<float>(
        &drawable, [&drawable] { return drawable.Alpha(); },
        [&drawable](float alpha) { drawable.SetAlpha(alpha); }, to, seconds);
}

TweenPtr Tweens::Fade(CanvasGroup& group, float to, float seconds) {
    return To<float>(
        &group, [&group] { return group.Alpha(); }, [&group](float alpha) { group.SetAlpha(alpha); }, to,
        seconds);
}

TweenPtr Tweens::Tint(Drawable& drawable, Color to, float seconds) {
    return To<Color>(
        &drawable, [&drawable] { return drawable.GetColor(); },
        [&drawable](Color color) { drawable.SetColor(color); }, to, seconds);
}

// Moves in straight lines between points around the resting place, each nearer to it than the one
// before. A vibrato of 10 over 0.5 seconds makes 5 swings, and point 1 is then 0.8 of the strength
// away. There are at least 2 swings, so a short shake still moves.
TweenPtr Tweens::ShakeLocal(SceneObject& object, float seconds, float strength, int vibrato) {
    const float swings = std::max(std::floor(static_cast<float>(vibrato) * seconds), 2.0f);
    const float angle = _random.Range(0.0f, 6.28f);
    return Change(
               &object, seconds, [&object] { return object.LocalPosition(); },
               [=, &object](Vec3 rest, float t) {
                   // The first point has no size, so that the shake starts from rest without a
                   // leap.
                   const auto point = [=](float i) {
                       // Almost half a turn from one to the next: across, but never on the same line.
                       const float way = angle + i * 2.7f, size = i == 0 ? 0 : strength * (1 - i / swings);
                       return Vec2{std::cos(way), std::sin(way)} * size;
                   };
                   const float at = t * swings, i = std::floor(at);
                   // At the end the resting place itself is set, so that shakes leave no drift
                   // behind.
                   object.SetLocalPosition(t == 1 ? rest : rest + Vec3(Lerp(point(i), point(i + 1), at - i)));
               })
        ->SetEase(Ease::Linear);
}

float Tweens::Swing(float progress, int vibrato, float elasticity) {
    if (progress >= 1) return 0;
    const float wave = std::sin(progress * static_cast<float>(vibrato) * 3.14159265f);
    return (wave < 0 ? wave * elasticity : wave) * (1 - progress) * (1 - progress);
}

// The amplitude is added to the scale found at the beginning, which returns exactly because Swing
// ends at 0.
TweenPtr Tweens::PunchScale(SceneObject& object, Vec2 amplitude, float seconds, int vibrato,
                            float elasticity) {
    return Change(
               &object, seconds, [&object] { return object.LocalScale(); },
               [=, &object](Vec2 rest, float t) {
                   object.SetLocalScale(rest + amplitude * Swing(t, vibrato, elasticity));
               })
        ->SetEase(Ease::Linear);
}

Sequence::Ptr Tweens::NewSequence(const Tracked* owner) {
    const auto sequence = Make<Sequence>();
    // The duration starts at 0 and grows with each part. Linear keeps the sequence's time equal to
    // real time; the default ease would rush the first parts and stretch the last.
    Add(sequence, nullptr, 0)->SetEase(Ease::Linear);
    if (owner) sequence->SetOwner(*owner);
    return sequence;
}

// A tween that shows nothing and just completes. If the owner goes first, the call does not
// happen.
TweenPtr Tweens::DelayedCall(const Tracked* owner, float seconds, std::function<void()> callback) {
    const TweenPtr call = Add(Make<Tween>(), nullptr, seconds);
    if (owner) call->SetOwner(*owner);
    return call->OnComplete(std::move(callback));
}

// No callback runs in this loop, since Interrupt just leaves a note for the next Update. So the
// list can't change while it is walked.
void Tweens::KillTarget(const Tracked& targetOrOwner) {
    for (const TweenPtr& tween : _tweens) tween->KillAllOf(targetOrOwner);
}

bool Tweens::IsChanging(const Tracked& target) const {
    // A tween that has ended may stay in the list until the next Update, hence the look at
    // IsActive.
    return std::ranges::any_of(
        _tweens, [&target](const TweenPtr& tween) { return tween->IsActive() && tween->HasTarget(&target); });
}

void Tweens::Update() {
    // Tweens that callbacks add during this loop wait for the next frame.
    const size_t count = _tweens.size();
    for (size_t i = 0; i < count; ++i) {
        // A copy, because a callback may add tweens and so move the list's memory.
        const TweenPtr tween = _tweens[i];
        // Comes before the report, so that a vanished target is told in this same round.
        if (tween->IsOrphan()) tween->Interrupt();
        tween->ReportInterruption();
        if (!tween->_isActive || tween->_isInSequence) continue;
        tween->_elapsed += static_cast<double>(_clock.Delta());
        bool isOver = false;
        // A step that fails ends its tween without a completion, and the others go on.
        if (!Guard("a tween", [&] { isOver = tween->GoTo(tween->_elapsed); })) tween->Kill();
        // One that lost its target or owner in its last step stays active, and the next Update
        // treats it as interrupted.
        if (isOver && !tween->IsOrphan()) tween->Finish();
    }
    // Interrupted tweens stay until they have been reported. Parts of a sequence go, as the
    // sequence holds them and moves them on.
    std::erase_if(_tweens, [](const TweenPtr& tween) {
        return tween->_isInSequence || (!tween->_isActive && !tween->_isInterrupted);
    });
}

}  // namespace vantrel

#include "engine/animation/tweens.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

TweenPtr Tweens::Start(const Tracked* target, float seconds, std::function<void()> begin, Tween::Step step) {
    const TweenPtr tween = std::make_shared<Tween>();
    tween->_target = target;
    tween->_hasTarget = target != nullptr;
    tween->_duration = seconds;
    tween->_begin = std::move(begin);
    tween->_step = std::move(step);
    _tweens.push_back(tween);
    return tween;
}

TweenPtr Tweens::Move(SceneObject& object, Vec3 to, float seconds) {
    return To<Vec3>(&object, [&object] { return object.WorldPosition(); },
                    [&object](Vec3 place) { object.SetWorldPosition(place); }, to, seconds);
}

TweenPtr Tweens::MoveLocal(SceneObject& object, Vec3 to, float seconds) {
    return To<Vec3>(&object, [&object] { return object.LocalPosition(); },
                    [&object](Vec3 place) { object.SetLocalPosition(place); }, to, seconds);
}

TweenPtr Tweens::MoveAnchored(SceneObject& object, Vec2 to, float seconds) {
    return To<Vec2>(&object, [&object] { return object.AddRect().AnchoredPosition(); },
                    [&object](Vec2 place) { object.Rect()->SetAnchoredPosition(place); }, to, seconds);
}

TweenPtr Tweens::MoveLocalX(SceneObject& object, float to, float seconds) {
    return To<float>(&object, [&object] { return object.LocalPosition().x; }, [&object](float x) {
        const Vec3 place = object.LocalPosition();
        object.SetLocalPosition({x, place.y, place.z});
    }, to, seconds);
}

TweenPtr Tweens::MoveLocalY(SceneObject& object, float to, float seconds) {
    return To<float>(&object, [&object] { return object.LocalPosition().y; }, [&object](float y) {
        const Vec3 place = object.LocalPosition();
        object.SetLocalPosition({place.x, y, place.z});
    }, to, seconds);
}

TweenPtr Tweens::JumpLocal(SceneObject& object, Vec3 to, float power, float seconds) {
    auto from = std::make_shared<Vec3>();
    return Start(&object, seconds, [from, &object] { *from = object.LocalPosition(); },
                 [=, &object](float t) {
                     Vec3 place = Lerp(*from, to, t);
                     place.y += 4 * power * t * (1 - t);
                     object.SetLocalPosition(place);
                 })->SetEase(Ease::Linear);
}

TweenPtr Tweens::Rotate(SceneObject& object, float toDegrees, float seconds) {
    return To<float>(&object, [&object] { return object.LocalRotation(); },
                     [&object](float degrees) { object.SetLocalRotation(degrees); }, toDegrees, seconds);
}

TweenPtr Tweens::RotateBy(SceneObject& object, float degrees, float seconds) {
    auto from = std::make_shared<float>();
    return Start(&object, seconds, [from, &object] { *from = object.LocalRotation(); },
                 [=, &object](float t) { object.SetLocalRotation(*from + degrees * t); });
}

TweenPtr Tweens::Scale(SceneObject& object, Vec2 to, float seconds) {
    return To<Vec2>(&object, [&object] { return object.LocalScale(); },
                    [&object](Vec2 scale) { object.SetLocalScale(scale); }, to, seconds);
}

TweenPtr Tweens::Resize(SceneObject& object, Vec2 to, float seconds) {
    return To<Vec2>(&object, [&object] { return object.AddRect().SizeDelta(); },
                    [&object](Vec2 size) { object.Rect()->SetSizeDelta(size); }, to, seconds);
}

TweenPtr Tweens::Fade(Drawable& drawable, float to, float seconds) {
    return To<float>(&drawable, [&drawable] { return drawable.Alpha(); },
                     [&drawable](float alpha) { drawable.SetAlpha(alpha); }, to, seconds);
}

TweenPtr Tweens::Fade(CanvasGroup& group, float to, float seconds) {
    return To<float>(&group, [&group] { return group.Alpha(); }, [&group](float alpha) { group.SetAlpha(alpha); }, to,
                     seconds);
}

TweenPtr Tweens::Tint(Drawable& drawable, Color to, float seconds) {
    return To<Color>(&drawable, [&drawable] { return drawable.GetColor(); },
                     [&drawable](Color color) { drawable.SetColor(color); }, to, seconds);
}

TweenPtr Tweens::ShakeLocal(SceneObject& object, float seconds, float strength, int vibrato) {
    // Fixed points to swing between; each lies on another side than the one before.
    const int count = std::max(static_cast<int>(static_cast<float>(vibrato) * seconds), 2);
    std::vector<Vec2> points(static_cast<size_t>(count) + 1);
    float angle = _random.Range(0.0f, 6.28f);
    for (int i = 1; i < count; ++i) {
        angle += 3.1416f + _random.Range(-0.78f, 0.78f);
        const float left = 1 - static_cast<float>(i) / static_cast<float>(count);
        points[static_cast<size_t>(i)] = Vec2{std::cos(angle), std::sin(angle)} * (strength * left);
    }
    auto rest = std::make_shared<Vec3>();
    return Start(&object, seconds, [rest, &object] { *rest = object.LocalPosition(); },
                 [=, &object, points = std::move(points)](float t) {
                     const float at = std::clamp(t, 0.0f, 1.0f) * static_cast<float>(count);
                     const size_t i = std::min(static_cast<size_t>(at), static_cast<size_t>(count - 1));
                     const Vec2 shift = Lerp(points[i], points[i + 1], at - static_cast<float>(i));
                     object.SetLocalPosition(*rest + Vec3(shift));
                 })->SetEase(Ease::Linear);
}

float Tweens::Swing(float progress, int vibrato, float elasticity) {
    if (progress >= 1) return 0;
    const float wave = std::sin(progress * static_cast<float>(vibrato) * 3.14159265f);
    return (wave < 0 ? wave * elasticity : wave) * (1 - progress) * (1 - progress);
}

TweenPtr Tweens::PunchScale(SceneObject& object, Vec2 amplitude, float seconds, int vibrato, float elasticity) {
    auto rest = std::make_shared<Vec2>();
    return Start(&object, seconds, [rest, &object] { *rest = object.LocalScale(); },
                 [=, &object](float t) { object.SetLocalScale(*rest + amplitude * Swing(t, vibrato, elasticity)); })
        ->SetEase(Ease::Linear);
}

Sequence::Ptr Tweens::NewSequence(const Tracked* owner) {
    const auto sequence = std::make_shared<Sequence>();
    sequence->_target = owner;
    sequence->_hasTarget = owner != nullptr;
    sequence->_ease = Ease::Linear;
    _tweens.push_back(sequence);
    return sequence;
}

TweenPtr Tweens::DelayedCall(const Tracked* owner, float seconds, std::function<void()> callback) {
    return Start(owner, seconds, nullptr, nullptr)->SetUnscaled()->OnComplete(std::move(callback));
}

void Tweens::KillTarget(const Tracked& target) {
    for (const TweenPtr& tween : _tweens) {
        if (tween->HasTarget(&target)) tween->Kill();
    }
}

void Tweens::Update() {
    const size_t count = _tweens.size();  // what the callbacks start begins in the next frame
    for (size_t i = 0; i < count; ++i) {
        const TweenPtr tween = _tweens[i];
        if (tween->_hasTarget && !tween->_target) tween->_isActive = false;
        if (!tween->_isActive || tween->_isInSequence) continue;
        tween->_elapsed += tween->_isUnscaled ? _clock.UnscaledDelta() : _clock.Delta();
        if (!tween->GoTo(tween->_elapsed) || !tween->_isActive) continue;
        tween->_isActive = false;
        if (const auto onComplete = std::exchange(tween->_onComplete, nullptr)) Guard("end of a tween", onComplete);
    }
    std::erase_if(_tweens, [](const TweenPtr& tween) { return !tween->_isActive || tween->_isInSequence; });
}

}  // namespace vantrel

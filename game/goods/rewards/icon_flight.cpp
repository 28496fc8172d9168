#include "game/goods/rewards/icon_flight.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "engine/animation/tweens.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"

namespace vantrel {

int IconsFor(const IconFlight& flight, int64_t amount) {
    const int64_t icons = amount <= 5 ? amount : amount <= 10 ? 6 : amount <= 15 ? 11 : 15;
    return std::min(static_cast<int>(icons), flight._maxParticleAmount);
}

void FlyIcons(const IconFlight& flight, SceneObject& icon, Vec3 from, Vec3 to, int count,
              const std::string& sound, std::function<void(int)> onLanded, std::function<void()> onComplete) {
    constexpr float growTime = 0.22f, iconsAtATime = 15;
    if (count <= 0) return onComplete();
    const Engine& engine = icon.GetScene().Engine();
    // Above everything, so that they cross whatever lies between the two.
    SceneObject& layer = *icon.GetTopParent();
    // As large as in its counter: the layer may measure in other units.
    const float size = icon.Parent()->WorldScale().x / layer.WorldScale().x;
    // The view that lets them fly may go before they land.
    const auto way = std::make_shared<const IconFlight>(flight);
    for (int i = 0; i < count; ++i) {
        SceneObject& flying = icon.Copy(&layer);
        flying.SetActive(true);
        flying.SetWorldPosition(from);
        flying.SetLocalScale(0);
        const float angle = 6.2832f * static_cast<float>(i) / static_cast<float>(count) +
                            engine.decoration->Range(-0.4f, 0.4f);
        const Vec3 stray = Vec3{std::cos(angle), std::sin(angle), 0} * way->_dispersionMaximum;
        const float delay = way->_spawnDuration / iconsAtATime * static_cast<float>(i);
        engine.tweens->DelayedCall(&flying, delay, [] { Vibrate(VibrationTarget::CurrencyAnimationStart); });
        engine.tweens->Scale(flying, size, growTime)->SetEase(Ease::OutBack)->SetDelay(delay);
        const auto put = [&flying, from, to, stray, way](float, float time) {
            flying.SetWorldPosition(Lerp(from, to, way->_yMoveCurve.At(time)) +
                                    stray * way->_dispersionCurve.At(time));
        };
        const auto land = [&flying, i, count, sound, onLanded, onComplete] {
            flying.Destroy();
            // Three icons have one sound: they land so close together that five hearts were louder than a
            // win.
            const auto sounds = [](int icons) { return (icons + 2) / 3; };
            PlayCount(sound, sounds(i), sounds(i + 1), sounds(count));
            if (onLanded) onLanded(i);
            if (i + 1 == count) onComplete();
        };
        engine.tweens
            ->Change(
                &flying, way->_effectDuration, [] { return 0.0f; }, put)
            ->SetEase(Ease::Linear)
            ->SetDelay(delay)
            ->OnComplete(land);
    }
}

void PunchTarget(const IconFlight& flight, SceneObject& target, Vec2 scale, float strength) {
    Tweens& tweens = *target.GetScene().Engine().tweens;
    tweens.KillTarget(target);
    target.SetLocalScale(scale);
    tweens.PunchScale(target, flight._targetPunchStrength * strength, flight._targetPunchDuration, 2);
}

}  // namespace vantrel

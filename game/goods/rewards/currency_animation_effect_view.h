#pragma once

#include <functional>
#include <vector>

#include "engine/render/particle_system.h"
#include "game/goods/rewards/currency_chip_view.h"
#include "game/ground/items/item_kinds.h"

namespace vantrel {

class PackageViewV2;

/// Gives the player a reward that can be seen, and lets it fly from its cards: "collect this, from here".
///
/// `pay` comes first, and saves the reward together with the mark that says so; none for what was paid
/// before. The flight to the counters is for show, and nothing is lost with it. `onComplete` comes with the
/// last one that lands, or at once when nothing can fly.
void CollectReward(const Items& reward, const PackageViewV2& cards, const std::function<void()>& pay,
                   std::function<void()> onComplete);
/// Does the same from a picture that stands for all of it.
void CollectReward(const Items& reward, const SceneObject& picture, const std::function<void()>& pay,
                   std::function<void()> onComplete);

/// Where rewards fly. It lies above all else and brings the counters up with it, since their own places may
/// be covered. What has no counter on the screen does not fly.
class CurrencyAnimationEffectView : public BaseView {
public:
    Event<> OnLanded;  ///< before whoever began the flight goes on
    bool IsFlying() const { return _isFlying; }

    /// `placeOf` says where each kind leaves from.
    void StartEffect(const Items& reward, const std::function<const SceneObject&(ItemType)>& placeOf,
                     const std::function<void()>& pay, std::function<void()> onComplete);

    void OnLateUpdate() override;

private:
    struct Lifted {
        Ref<const SceneObject> below;
        SceneObject* copy;
    };
    struct Way {
        const ItemKind* kind;
        int64_t amount;
        SceneObject* target;        ///< as it lies up here
        CurrencyChipView* counter;  ///< if it is one, and shows this kind
        int64_t before = 0;         ///< what it shows first
        int64_t gain = 0;           ///< by which it counts up: there may be no room for all of it
    };

    const CurrencyAnimationTarget* TryGetCurrencyTarget(ItemType kind) const;
    SceneObject& Lift(const SceneObject& target);
    void Fly(const Way& way, Vec3 from, std::function<void()> onLanded);
    void LetButtonsGrow();
    void GoWithCounters();
    void Fade();
    void Leave();

    bool _isFlying = false, _isLeftBehind = false;
    std::vector<Lifted> _lifted;

    Ref<Image> _icon;                          ///< copied for all that flies
    Ref<ParticleSystem> _starsParticleSystem;  ///< copied to where it lands
    IconFlight _flight;
    float _delayFadeOutAnim = 0.25f;  ///< time to read what the counters say
    float _fadeOutAnimTime = 0.15f;

    BOOST_DESCRIBE_CLASS(CurrencyAnimationEffectView, (BaseView), (), (),
                         (_icon, _starsParticleSystem, _flight, _delayFadeOutAnim, _fadeOutAnimTime))
};

}  // namespace vantrel

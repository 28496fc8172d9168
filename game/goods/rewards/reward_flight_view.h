#pragma once

#include <functional>
#include <map>

#include "engine/render/particle_system.h"
#include "game/goods/rewards/currency_chip_view.h"
#include "game/ground/items/item_kinds.h"

namespace vantrel {

class RewardCardsView;

/// Gives the player a reward that can be seen, and lets it fly from its cards: "collect this, from here".
///
/// `pay` comes first, and saves the reward together with the mark that says so; none for what was paid
/// before. The flight to the counters is for show, and nothing is lost with it. `onComplete` comes with the
/// last one that lands, or at once when nothing can fly.
void CollectReward(const Items& reward, const RewardCardsView& cards, const std::function<void()>& pay,
                   std::function<void()> onComplete);
/// The same from a picture that stands for all of it.
void CollectReward(const Items& reward, const SceneObject& picture, const std::function<void()>& pay,
                   std::function<void()> onComplete);

/// Where rewards fly. It lies above all else and brings the counters up with it: their own places may be
/// covered, and for some kinds there is no counter on the screen at all.
class RewardFlightView : public BaseView {
public:
    /// `placeOf` says where each kind leaves from.
    void Start(const Items& reward, const std::function<const SceneObject&(ItemType)>& placeOf,
               const std::function<void()>& pay, std::function<void()> onComplete);

private:
    struct Way {
        const ItemKind* kind;
        int64_t amount;
        SceneObject* target = nullptr;        ///< as it lies up here
        CurrencyChipView* counter = nullptr;  ///< if it is one, and shows this kind
    };

    const CurrencyAnimationTarget* FindTarget(ItemType kind) const;
    SceneObject& Lift(const SceneObject& target);
    CurrencyChipView& AddCounter(const ItemKind& kind);
    void Fly(const Way& way, Vec3 from, std::function<void()> onLanded);
    void Leave();

    std::map<int, SceneObject*> _lifted;  ///< by the ids of those below

    Ref<Image> _icon;                ///< copied for all that flies
    Ref<ParticleSystem> _sparks;     ///< copied to where it lands
    Ref<CurrencyChipView> _counter;  ///< copied for what has none

    BOOST_DESCRIBE_CLASS(RewardFlightView, (BaseView), (), (), (_icon, _sparks, _counter))
};

}  // namespace vantrel

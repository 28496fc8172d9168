#pragma once

#include "engine/animation/ease.h"
#include "framework/ui/base_view.h"
#include "game/ground/items/item_kinds.h"

namespace vantrel {

/// Shows a reward: for each kind of thing in it a copy of `_card`, with its "icon" and its "amount". Each
/// chest has one of its own, which tells what is in it. How a card looks is the view file's; they lie in as
/// many rows as let them be largest, and never leave their room. A card may have a place for the amount
/// "before" a doubling.
///
/// Cards that are dealt grow in their places, or jump there out of `_startRectTransform`.
class PackageViewV2 : public BaseView {
public:
    void Show(const Items& reward);
    /// Shows the cards one after the other.
    void Deal(const Items& reward);
    /// Shows the cards one after the other, and each counts from nothing to what it is.
    void DealAndCount(const Items& reward);
    /// Counts from what is shown up to this, as after a doubling.
    void DoubleRewardsAnimation(const Items& reward) {
        DoubleRewardsAnimation(reward, DoubleRewardsAnimDuration);
    }
    void DoubleRewardsAnimation(const Items& reward, float seconds);

    bool Shows(ItemType kind) const { return &PlaceOf(kind) != &Object(); }
    /// The object from which something of a kind can be seen to leave: its card, or else the whole.
    SceneObject& PlaceOf(ItemType kind) const;

    // For those whose pass doubles it: until a sign says so, and until the amounts show it.
    float PremiumShowDelay = 2, PremiumCounterDelay = 4;

    static constexpr FieldNote fieldNotes[] = {{"_startRectTransform", MayBeUnset}};

private:
    struct Card {
        const ItemKind* kind;
        int64_t amount;
        Ref<SceneObject> object;
    };
    SceneObject& AddCard(const ItemKind& kind, int64_t amount, const char* icon);
    void Place();
    void Count(const Card& card, int64_t from, int64_t to, float seconds, float delay);

    Ref<SceneObject> _card, _startRectTransform;
    Vec2 _gap{24, 24};
    float _alignment = 0.5f;  ///< of what does not fill the width: 0 is left, 1 right
    float _itemDelay = 0.1f;  ///< from one card to the next
    float _itemScaleTime = 0.5f;
    Ease _itemScaleEasing = Ease::OutBack;
    float _itemJumpTime = 0.25f, _itemJumpPower = 1;
    Ease _itemJumpEasing = Ease::OutQuad;
    float _countTime = 0.4f;  ///< of a card's amount that counts from nothing
    float DoubleRewardsAnimDuration = 1;
    std::vector<Card> _shown;

    BOOST_DESCRIBE_CLASS(PackageViewV2, (BaseView), (PremiumShowDelay, PremiumCounterDelay), (),
                         (_card, _startRectTransform, _gap, _alignment, _itemDelay, _itemScaleTime,
                          _itemScaleEasing, _itemJumpTime, _itemJumpPower, _itemJumpEasing, _countTime,
                          DoubleRewardsAnimDuration))
};

struct CardGrid {
    int columns = 1;
    float scale = 1;  ///< never above 1
};
CardGrid FitCards(int count, Vec2 card, Vec2 gap, Vec2 room);

}  // namespace vantrel

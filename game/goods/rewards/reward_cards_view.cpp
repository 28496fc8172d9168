#include "game/goods/rewards/reward_cards_view.h"

#include <algorithm>

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "engine/text/number_format.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_group.h"
#include "game/ground/items/item_kinds.h"

namespace vantrel {

namespace {

std::string AmountText(int64_t amount, bool isTime) {
    if (!isTime) return "+" + WithThousands(amount);
    constexpr int64_t hour = 60, day = 24 * hour;
    if (amount < 2 * hour) return std::to_string(amount) + "m";
    return amount <= day ? std::to_string(amount / hour) + "h" : std::to_string(amount / day) + "d";
}

}  // namespace

void RewardCardsView::Show(const Items& reward) {
    for (const auto& card : _shown) {
        if (card) card->Destroy();
    }
    _shown.clear();
    _card->SetActive(false);
    for (const ItemKind& kind : ItemKinds()) {
        const int64_t amount = kind.AmountIn(reward);
        if (amount <= 0) continue;
        SceneObject& card = _card->Copy(_card->Parent());
        card.Find("icon")->Get<Image>()->SetSprite(Engine().assets->FindSprite(kind.icon));
        card.Find("amount")->Get<Label>()->SetText(AmountText(amount, kind.isTime));
        if (SceneObject* endless = card.Find("endless"))
            endless->SetActive(kind.isTime && kind.type != ItemType::NoAds);
        card.SetActive(true);
        _shown.push_back(card);
    }
    // Many cards are smaller, so that they have room beside each other.
    const float gap = Object().Get<LayoutGroup>()->Spacing().x;
    const float room =
        (Object().Rect()->Size().x + gap) / static_cast<float>(std::max<size_t>(_shown.size(), 1));
    const float scale = std::min(room / (_card->Rect()->Size().x + gap), 1.0f);
    for (const auto& card : _shown) card->SetLocalScale(scale);
}

}  // namespace vantrel

/*
 * Shows a reward as a row of cards, one for each kind with a total above zero, in the order of the
 * table. The cards are copies of a template that itself stays hidden.
 */
#include "game/rewards/reward_cards_view.h"

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "engine/text/number_format.h"
#include "engine/ui/image.h"

namespace vantrel {

void RewardCardsView::Show(const Items& reward) {
    // The amounts are references into reward, so the table is good for this call alone.
    const struct {
        const std::vector<Currency>& amounts;
        const char* icon;
    } kinds[] = {{reward._coins, "icon_coin"},
                 {reward._clovers, "icon_clover"},
                 {reward._lives, "icon_heart"},
                 {reward._undoPowerUps, "icon_undo"},
                 {reward._shufflePowerUps, "icon_shuffle"},
                 {reward._threeOutPowerUps, "icon_three_out"},
                 {reward._jokerPowerUps, "icon_joker"}};
    // Cards from an earlier call go first, or the two rewards would stand side by side.
    for (const auto& card : _shown) {
        if (card) card->Destroy();
    }
    _shown.clear();
    _card->SetActive(false);
    for (const auto& kind : kinds) {
        if (TotalOf(kind.amounts) <= 0) continue;
        SceneObject& card = _card->Copy(_card->Parent());
        card.Find("icon")->Get<Image>()->SetSprite(Engine().assets->FindSprite(kind.icon));
        card.Find("amount")->Get<Label>()->SetText("+" + WithThousands(TotalOf(kind.amounts)));
        // The copy comes from a hidden template and has to be switched on.
        card.SetActive(true);
        _shown.push_back(card);
    }
}

}  // namespace vantrel

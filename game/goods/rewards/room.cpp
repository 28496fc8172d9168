#include "game/goods/wing.h"

#include "framework/client/parts.h"
#include "game/goods/rewards/contents_hint.h"
#include "game/goods/rewards/reward_cards_view.h"
#include "game/goods/rewards/reward_flight_view.h"
#include "game/goods/rewards/reward_text.h"

namespace vantrel {

void OpenRewards(Parts& parts) {
    parts.AddComponents<CurrencyAnimationTarget, CurrencyChipView, RewardCardsView, RewardFlightView,
                        ContentsHint, ContentsTooltipView, TextCurrencyView>();
}

}  // namespace vantrel

/*
 * Registers the component classes of the rewards with the client's parts in one call. The four
 * that RewardFlightTest adds by hand are among them.
 */
#include "game/goods/wing.h"

#include "framework/client/parts.h"
#include "game/goods/rewards/contents_hint.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/goods/rewards/package_view_v2.h"
#include "game/goods/rewards/reward_text.h"

namespace vantrel {

void OpenRewards(Parts& parts) {
    parts.AddComponents<CurrencyAnimationTarget, CurrencyChipView, PackageViewV2, CurrencyAnimationEffectView,
                        ContentsHint, ChestTooltipView, TextCurrencyView>();
}

}  // namespace vantrel

#include "game/level/outcome/components.h"

#include "game/goods/rewards/reward_cards_view.h"
#include "game/goods/rewards/reward_chips_view.h"
#include "game/level/outcome/egs_progress_view.h"
#include "game/level/outcome/egs_surprise_progress_view.h"
#include "game/level/outcome/end_game_summary_popup.h"
#include "game/level/outcome/game_over_feature.h"
#include "game/level/outcome/hold_to_see_board_view.h"

namespace vantrel {

void AddOutcomeComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(),
                   {&ClassOf<CurrencyChipView>(), &ClassOf<RewardCardsView>(), &ClassOf<RewardChipsView>(),
                    &ClassOf<EndGameSummaryView>(), &ClassOf<EGSMilestoneProgressView>(),
                    &ClassOf<EGSNextMechanicView>(), &ClassOf<EGSSurpriseProgressView>(),
                    &ClassOf<GameOverView>(), &ClassOf<HoldToSeeBoardView>(), &ClassOf<OutOfLivesPopupView>(),
                    &ClassOf<LeaveGameplayPopupView>()});
}

}  // namespace vantrel

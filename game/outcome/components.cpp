#include "game/outcome/components.h"

#include "game/outcome/egs_progress_view.h"
#include "game/outcome/egs_surprise_progress_view.h"
#include "game/outcome/end_game_summary_popup.h"
#include "game/outcome/game_over_feature.h"
#include "game/outcome/hold_to_see_board_view.h"
#include "game/rewards/reward_cards_view.h"
#include "game/rewards/reward_chips_view.h"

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

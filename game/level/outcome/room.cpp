#include "game/level/wing.h"

#include "framework/client/parts.h"
#include "game/level/outcome/egs_milestone_progress.h"
#include "game/level/outcome/egs_next_progress.h"
#include "game/level/outcome/egs_surprise_progress_view.h"
#include "game/level/outcome/end_game_summary_popup.h"
#include "game/level/outcome/game_over_feature.h"
#include "game/level/outcome/game_over_popup.h"
#include "game/level/outcome/give_up_feature.h"
#include "game/level/outcome/hold_to_see_board_view.h"
#include "game/level/outcome/level_complete_feature.h"
#include "game/level/outcome/level_processor_feature.h"
#include "game/level/outcome/out_of_lives_feature.h"
#include "game/level/outcome/out_of_lives_popup.h"

namespace vantrel {

void OpenOutcome(Parts& parts) {
    parts.AddFeature<GameOverFeature>(12);
    parts.AddFeature<OutOfLivesFeature>(12);
    parts.AddFeature<GiveUpFeature>(12);
    parts.AddFeature<LevelCompleteFeature>(14);
    parts.AddFeature<LevelProcessorFeature>(53);
    parts.AddComponents<EndGameSummaryView, EGSMilestoneProgressView, EGSNextMechanicView,
                        UnlockFeatureProgressView, EGSSurpriseProgressView, GameOverView, ContinueOfferView,
                        HoldToSeeBoardView, OutOfLivesPopupView, AreYouSurePopupView, LossView,
                        LossRowView>();
}

}  // namespace vantrel

#include "game/people/wing.h"

#include "framework/client/parts.h"
#include "game/people/run/leaderboard_samurai_blitz_feature.h"
#include "game/people/run/rank_reward_popup.h"
#include "game/people/run/run_leaderboard.h"
#include "game/people/run/run_lobby_button.h"
#include "game/people/run/run_popups.h"
#include "game/people/run/samurai_blitz_feature.h"

namespace vantrel {

void OpenRun(Parts& parts) {
    parts.AddFeature<SamuraiBlitzFeature>(20);
    parts.AddFeature<LeaderboardSamuraiBlitzFeature>(42);
    parts.AddComponents<PlaySamuraiBlitzPopupView, RunStopwatchView, SamuraiBlitzCompletePopupView,
                        SamuraiBlitzLeaderboardView, SamuraiBlitzLobbyView, SamuraiBlitzOverPopupView,
                        SamuraiBlitzRewardView>();
}

}  // namespace vantrel

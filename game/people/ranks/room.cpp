#include "game/people/wing.h"

#include "framework/client/parts.h"
#include "game/people/ranks/leaderboard_feature.h"
#include "game/people/ranks/leaderboard_info_popup.h"
#include "game/people/ranks/leaderboard_page.h"
#include "game/people/ranks/leaderboard_popup.h"
#include "game/people/ranks/leaderboard_reward_view.h"
#include "game/people/ranks/leaderboard_score_view.h"

namespace vantrel {

void OpenRanks(Parts& parts) {
    parts.AddFeature<LeaderboardFeature>(51);
    parts.AddComponents<LeaderboardScoreView, MainLeaderboardView, LeaderboardRewardView,
                        LeaderboardInfoPopupView, LeaderboardPopupView, LeaderboardLobbyView>();
}

}  // namespace vantrel

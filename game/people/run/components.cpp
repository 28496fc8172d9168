#include "game/people/run/components.h"

#include "game/people/run/rank_reward_popup.h"
#include "game/people/run/run_leaderboard.h"
#include "game/people/run/run_lobby_button.h"
#include "game/people/run/run_popups.h"

namespace vantrel {

void AddRunComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(),
                   {&ClassOf<PlaySamuraiBlitzPopupView>(), &ClassOf<RunStopwatchView>(),
                    &ClassOf<SamuraiBlitzCompletePopupView>(), &ClassOf<SamuraiBlitzFreePopupView>(),
                    &ClassOf<SamuraiBlitzLeaderboardView>(), &ClassOf<SamuraiBlitzLobbyView>(),
                    &ClassOf<SamuraiBlitzOverPopupView>(), &ClassOf<SamuraiBlitzRewardView>()});
}

}  // namespace vantrel

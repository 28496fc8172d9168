/*
 * Adds the component classes of the run event's views to the caller's list.
 */
#include "game/run/components.h"

#include "game/run/rank_reward_popup.h"
#include "game/run/run_leaderboard.h"
#include "game/run/run_lobby_button.h"
#include "game/run/run_popups.h"

namespace vantrel {

// Appends and keeps what is already in the list; a new view of this event has to be entered here
// as well.
void AddRunComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(),
                   {&ClassOf<PlaySamuraiBlitzPopupView>(), &ClassOf<RunStopwatchView>(),
                    &ClassOf<SamuraiBlitzCompletePopupView>(), &ClassOf<SamuraiBlitzFreePopupView>(),
                    &ClassOf<SamuraiBlitzLeaderboardView>(), &ClassOf<SamuraiBlitzLobbyView>(),
                    &ClassOf<SamuraiBlitzOverPopupView>(), &ClassOf<SamuraiBlitzRewardView>()});
}

}  // namespace vantrel

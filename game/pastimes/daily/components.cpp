#include "game/pastimes/daily/components.h"

#include "game/pastimes/daily/daily_challenge_calendar_popup.h"
#include "game/pastimes/daily/daily_challenge_lobby_button.h"
#include "game/pastimes/daily/daily_challenge_outcome.h"

namespace vantrel {

void AddDailyComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(),
                   {&ClassOf<DailyChallengeDayView>(), &ClassOf<DailyChallengeCalendarPopupView>(),
                    &ClassOf<DailyChallengeLobbyView>(), &ClassOf<DailyChallengeCompletePopupView>(),
                    &ClassOf<DailyChallengeOverPopupView>()});
}

}  // namespace vantrel

#include "game/daily/components.h"

#include "game/daily/daily_challenge_calendar_popup.h"
#include "game/daily/daily_challenge_lobby_button.h"
#include "game/daily/daily_challenge_outcome.h"

namespace vantrel {

void AddDailyComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(),
                   {&ClassOf<DailyChallengeDayView>(), &ClassOf<DailyChallengeCalendarPopupView>(),
                    &ClassOf<DailyChallengeLobbyView>(), &ClassOf<DailyChallengeCompletePopupView>(),
                    &ClassOf<DailyChallengeOverPopupView>()});
}

}  // namespace vantrel

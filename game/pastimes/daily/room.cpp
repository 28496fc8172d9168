#include "game/pastimes/wing.h"

#include "framework/client/parts.h"
#include "game/pastimes/daily/daily_challenge_calendar_popup.h"
#include "game/pastimes/daily/daily_challenge_feature.h"
#include "game/pastimes/daily/daily_challenge_lobby_view.h"
#include "game/pastimes/daily/daily_challenge_mode.h"
#include "game/pastimes/daily/daily_challenge_outcome.h"
#include "game/pastimes/daily/daily_challenge_week_popup.h"

namespace vantrel {

void OpenDaily(Parts& parts) {
    parts.AddFeature<DailyChallengeFeature>(18);
    parts.AddFeature<DailyChallengeMode>();
    parts.AddComponents<DailyChallengeDayView, PlayDailyChallengePopupView, DailyChallengeLobbyView,
                        DailyChallengeCompletePopupView, DailyChallengeOverPopupView, CalendarDayView,
                        CompleteDailyChallengePopupView>();
}

}  // namespace vantrel

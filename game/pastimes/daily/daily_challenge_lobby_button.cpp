#include "game/pastimes/daily/daily_challenge_lobby_button.h"

#include "framework/states/fsm.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/states/state_ids.h"
#include "game/pastimes/daily/daily_challenge_feature.h"

namespace vantrel {

BaseController* DailyChallengeLobbyView::CreateController(BaseController& parent) {
    return &parent.CreateOver<DailyChallengeLobbyViewController>(*this);
}

void DailyChallengeLobbyViewController::OnViewLoaded() {
    Listen(View()->_button, [this] {
        GetFeature<DailyChallengeFeature>()->ShowPlayPopup();
        auto* analytics = GetService<IBIAnalyticsService>();
        if (analytics) analytics->Emit(BIAnalyticsEvent::clicked_dc_lobby_btn, EventCategory::completed);
    });
    Listen(GetService<ClientFSM>()->OnStateChange, [this](FSMState& state) {
        if (state.StateId() == static_cast<int>(StateId::Lobby)) SetupView();
    });
    SetupView();
}

void DailyChallengeLobbyViewController::SetupView() {
    auto* feature = GetFeature<DailyChallengeFeature>();
    DailyChallengeLobbyView& view = *View();
    view.Object().SetActive(feature->IsUnlocked());
    if (!feature->IsUnlocked()) return view._timer->StopTime();
    const bool isFree = feature->AvailableFreeTries(feature->Today()) > 0;
    view._freeLabel->SetActive(isFree);
    view._completedTick->SetActive(feature->StateOf(feature->Today()) == DailyChallengeDayState::Completed);
    view._timer->Object().SetActive(!isFree);
    // The new day has surely begun when the timer ends.
    view._timer->SetTime(feature->SecondsToNextDay() + 1, WhileAlive([this] { SetupView(); }));
}

}  // namespace vantrel

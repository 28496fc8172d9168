#include "game/events/base/event_notices.h"

#include "game/events/base/live_event_feature.h"

namespace vantrel {

void EventAnnouncePopupController::OnViewLoaded() {
    View()->_timer->SetTime(_feature.SecondsLeft());
    Listen(View()->showEventBtn, [this] {
        _feature.SetAnnounced();
        _feature.ShowEventPopup(PopupDisplayMode::OnTopShowPrevious);
        View()->Close();
    });
}

void EventEndedPopupController::OnViewLoaded() {
    EventEndedPopupView& view = *View();
    const Items reward = _feature.RewardAtEnd();
    view._rewardGo->SetActive(reward.Any());
    view._claimBtn->Object().SetActive(reward.Any());
    view._homeBtn->Object().SetActive(!reward.Any());
    view._rewardView->Show(reward);
    for (const auto& button : {view._claimBtn, view._homeBtn}) Listen(button, [this] { View()->Close(); });
}

}  // namespace vantrel

#include "game/events/base/event_notices.h"

#include "engine/scene/scene.h"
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
    if (!reward.Any()) {
        RectTransform& frame = *view._frame->Rect();
        frame.SetSize(frame.Size() - Vec2{0, view._rewardGo->Rect()->Size().y});
    }
    Listen(view._homeBtn, [this] { View()->Close(); });
    Listen(view._claimBtn, [this] {
        View()->_claimBtn->Object().SetActive(false);
        _feature.ClaimRewardAtEnd(View()->_rewardView.Get(), WhileAlive([this] { View()->Close(); }));
    });
}

}  // namespace vantrel

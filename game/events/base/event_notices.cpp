#include "game/events/base/event_notices.h"

#include "game/events/base/live_event_feature.h"

namespace vantrel {

void EventAnnouncePopupController::OnViewLoaded() {
    View()->_timer->SetTime(_feature.GetRemainingTime());
    Listen(View()->showEventBtn, [this] {
        _feature.ShowEventPopup(PopupDisplayMode::OnTopShowPrevious);
        View()->Close();
    });
}

void EventEndedPopupController::OnViewLoaded() {
    EventEndedPopupView& view = *View();
    const Items& reward = _cycle.availableReward;
    view._rewardGo->SetActive(reward.Any());
    view._claimBtn->Object().SetActive(reward.Any());
    view._homeBtn->Object().SetActive(!reward.Any());
    view._rewardView->Show(reward);
    if (!reward.Any()) {
        RectTransform& frame = *view._frame->Rect();
        frame.SetSize(frame.Size() - Vec2{0, view._rewardGo->Rect()->Size().y});
    }
    ShowTrack();
    Listen(view._homeBtn, [this] { View()->Close(); });
    Listen(view._claimBtn, [this] {
        View()->_claimBtn->Object().SetActive(false);
        _feature.CloseCycle(_cycle, View()->_rewardView.Get(), WhileAlive([this] { View()->Close(); }));
    });
}

void EventEndedPopupController::ShowTrack() {
    if (!View()->_trackItem) return;
    const auto items = View()->_trackItem->CopyFor(_cycle.track);
    for (int i = 0; i < static_cast<int>(items.size()); ++i) {
        const bool isReached = i < _cycle.reached;
        using State = ProgressBarItemView::State;
        items[static_cast<size_t>(i)]->Show(isReached ? State::Done : State::Missed, isReached ? 1 : 0);
    }
}

}  // namespace vantrel

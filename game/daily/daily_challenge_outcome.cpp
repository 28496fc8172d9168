#include "game/daily/daily_challenge_outcome.h"

#include "framework/ui/timer_formatter.h"
#include "game/daily/daily_challenge_feature.h"
#include "game/play/gameplay_feature.h"

namespace vantrel {

void DailyChallengeCompletePopupController::OnViewLoaded() {
    DailyChallengeCompletePopupView& view = *View();
    TimerFormatter formatter;
    formatter.AutoTrim = true;
    formatter.MinUnitsAmount = 2;
    view._timeText->Translate("Your time: {0}",
                              std::vector<std::string>{formatter.FormatTime(_outcome.seconds)});
    view._milestoneText->Object().SetActive(_outcome.milestoneDays > 0);
    view._milestoneText->Translate("{0} days this month!",
                                   std::vector<std::string>{std::to_string(_outcome.milestoneDays)});
    view._rewardsView->Show(_outcome.reward);
    _subscriptions.push_back(view._claimButton->AddListener([this] {
        Closed = [gameplay = GetFeature<GameplayFeature>()] { gameplay->Leave(); };
        View()->Close();
    }));
}

void DailyChallengeOverPopupController::OnViewLoaded() {
    DailyChallengeOverPopupView& view = *View();
    view._outOfTime->SetActive(_outcome.isOutOfTime);
    view._outOfSpace->SetActive(!_outcome.isOutOfTime);
    view._rewardsGroup->SetActive(_outcome.reward.Any());
    view._comfort->SetActive(!_outcome.reward.Any());
    view._packageView->Show(_outcome.reward);
    auto* feature = GetFeature<DailyChallengeFeature>();
    view._playButton->Show(*feature);
    _subscriptions.push_back(view._playButton->_button->AddListener([this, feature] {
        if (View()->_playButton->Play(*feature)) View()->Close();
    }));
    _subscriptions.push_back(view._playButton->_watchAdButton->AddListener(
        [this, feature] { feature->PlayDailyChallengeAfterAd(WhileAlive([this] { View()->Close(); })); }));
    _subscriptions.push_back(view._homeButton->AddListener([this] {
        Closed = [gameplay = GetFeature<GameplayFeature>()] { gameplay->Leave(); };
        View()->Close();
    }));
}

}  // namespace vantrel

#include "game/people/run/rank_reward_popup.h"

#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/people/run/run_rules.h"

namespace vantrel {

void SamuraiBlitzRewardController::ShowEnd(const ContestEnd& end) {
    SamuraiBlitzRewardView& view = *View();
    const bool hasReward = Reward().Any();
    view._positionLabel->Object().SetActive(end.place < end.leaderboard.size());
    view._positionLabel->Translate("Place {0}", std::vector<std::string>{std::to_string(end.place + 1)});
    view._yourRewardLabel->SetActive(hasReward);
    view._claimButton->Object().SetActive(hasReward);
    view._noRewardSamurai->SetActive(!hasReward);
    view._finishButton->Object().SetActive(!hasReward);
    const auto guestTime = [&view](const PlayerScore* before) {
        return TimedRun::GuestTime(before, *view.Engine().random);
    };
    view._playerResultView->ShowResults(PrepareResultRecords(end, guestTime), TimedRun::TimeToString);
    constexpr size_t podium = 3;
    PlaySound(end.place < podium ? "sfx_win" : "sfx_reveal");
}

RewardPopupCore::Parts SamuraiBlitzRewardController::ViewParts() const {
    Parts parts = ContestRewardController::ViewParts();
    if (!Reward().Any()) parts.claim = View()->_finishButton.Get();
    return parts;
}

}  // namespace vantrel

#include "game/people/run/rank_reward_popup.h"

#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/rewards/reward_flight_view.h"
#include "game/people/ranks/prize_chest.h"
#include "game/people/run/leaderboard_samurai_blitz_feature.h"
#include "game/people/run/run_rules.h"

namespace vantrel {

void SamuraiBlitzRewardController::OnViewLoaded() {
    SamuraiBlitzRewardView& view = *View();
    const auto* board = GetFeature<LeaderboardSamuraiBlitzFeature>();
    const size_t place = board->GetCurrentPlayerPosition() + 1;
    _reward = board->GetRewardForPosition(place);
    const bool hasReward = _reward.Any();
    view._positionLabel->Translate("Place {0}", std::vector<std::string>{std::to_string(place)});
    view._yourRewardLabel->SetActive(hasReward);
    view._claimButton->Object().SetActive(hasReward);
    view._noRewardSamurai->SetActive(!hasReward);
    view._finishButton->Object().SetActive(!hasReward);
    view._rewardsView->Show(_reward);
    WobbleChest(*view._rewardsView);
    for (const auto& button : {view._claimButton, view._finishButton}) Listen(button, [this] { Claim(); });
    view._playerResultView->ShowResults(
        ResultsOf(board->Board() ? board->Board()->leaderboard : PlayerScores(), place - 1,
                  [&view](const PlayerScore* before) {
                      return TimedRun::GuestTime(before, *view.Engine().random);
                  }),
        TimedRun::TimeToString);
    constexpr size_t podium = 3;
    PlaySound(place <= podium ? "sfx_win" : "sfx_reveal");
}

void SamuraiBlitzRewardController::Claim() {
    if (std::exchange(_isClosing, true)) return;
    CalmChest(*View()->_rewardsView);
    const auto pay = [feature = GetFeature<LeaderboardSamuraiBlitzFeature>()] { feature->ClaimReward(); };
    if (!_reward.Any()) {
        pay();
        return View()->Close();
    }
    Closed = [ads = GetFeature<AdsFeature>()] {
        ads->ShowInterstitial(InterstitialPlacement::RewardSamuraiBlitz);
    };
    View()->_claimButton->Object().SetActive(false);  // power-ups fly to a button that lies just there
    CollectReward(_reward, *View()->_rewardsView, pay, WhileAlive([this] { View()->Close(); }));
}

}  // namespace vantrel

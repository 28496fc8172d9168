#include "game/people/run/rank_reward_popup.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/rewards/reward_flight_view.h"
#include "game/people/run/leaderboard_samurai_blitz_feature.h"
#include "game/people/run/samurai_blitz_feature.h"

namespace vantrel {

void SamuraiBlitzRewardController::OnViewLoaded() {
    SamuraiBlitzRewardView& view = *View();
    const size_t place = GetFeature<LeaderboardSamuraiBlitzFeature>()->GetCurrentPlayerPosition() + 1;
    _reward = GetFeature<SamuraiBlitzFeature>()->GetRewardForPosition(place);
    const bool hasReward = _reward.Any();
    view._positionLabel->Translate("Place {0}", std::vector<std::string>{std::to_string(place)});
    view._yourRewardLabel->SetActive(hasReward);
    view._claimButton->Object().SetActive(hasReward);
    view._noRewardSamurai->SetActive(!hasReward);
    view._finishButton->Object().SetActive(!hasReward);
    view._rewardsView->Show(_reward);
    for (const auto& button : {view._claimButton, view._finishButton}) Listen(button, [this] { Claim(); });
    ShowResults();
    constexpr size_t podium = 3;
    PlaySound(place <= podium ? "sfx_win" : "sfx_reveal");
}

/// One after the other, the winner last.
void SamuraiBlitzRewardController::ShowResults() {
    constexpr float pitch = 134, fadeTime = 0.35f, interval = 0.22f;
    SamuraiBlitzRewardView& view = *View();
    const auto* board = GetFeature<LeaderboardSamuraiBlitzFeature>();
    const auto results =
        TimedRun::ResultsOf(board->Board() ? board->Board()->leaderboard : TimedRun::Scores(),
                            board->GetCurrentPlayerPosition(), *view.Engine().random);
    SceneObject& first = view._playerResultView->Object();
    for (size_t i = 0; i < results.size(); ++i) {
        PlayerScore player = results[i].player;
        if (player.userId.empty()) player.name = Localized("Guest");
        SceneObject& row = first.Copy(first.Parent());
        row.Get<LeaderboardScoreView>()->Show(results[i].place + 1, player,
                                              TimedRun::TimeToString(player.score));
        row.Rect()->SetAnchoredPosition({0, -pitch * static_cast<float>(i)});
        row.SetLocalScale(0);
        view.Engine()
            .tweens->Scale(row, 1, fadeTime)
            ->SetEase(Ease::OutBack)
            ->SetDelay(interval * static_cast<float>(results.size() - i));
    }
    first.SetActive(false);
}

void SamuraiBlitzRewardController::Claim() {
    if (std::exchange(_isClosing, true)) return;
    const auto pay = [feature = GetFeature<SamuraiBlitzFeature>()] { feature->ClaimReward(); };
    if (!_reward.Any()) {
        pay();
        return View()->Close();
    }
    Closed = [ads = GetFeature<AdsFeature>()] {
        ads->ShowInterstitial(InterstitialPlacement::RewardSamuraiBlitz);
    };
    CollectReward(_reward, *View()->_rewardsView, pay, WhileAlive([this] { View()->Close(); }));
}

}  // namespace vantrel

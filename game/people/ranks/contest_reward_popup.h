#pragma once

#include "game/goods/ads/ads_feature.h"
#include "game/goods/rewards/base_reward_popup.h"
#include "game/people/ranks/contest_feature.h"

namespace vantrel {

/// A chest among the prizes is large, and wobbles until it is taken.
void WobbleChest(const RewardCardsView& prizes);
void CalmChest(const RewardCardsView& prizes);

/// The end of a contest: shows the best players and the player's place, and hands over what it brings, if
/// anything. An advertisement comes after a prize.
template <class TView, class TContest, InterstitialPlacement advertisement>
class ContestRewardController : public BaseRewardPopupController<TView> {
protected:
    using Base = BaseRewardPopupController<TView>;

    /// `place` counts from 0. The reward is known.
    virtual void ShowEnd(const PlayerScores& board, size_t place) = 0;

    Items Reward() const override { return _reward; }

    std::function<void()> Payment() override {
        if (_reward.Any()) {
            this->Closed = [ads = this->template GetFeature<AdsFeature>()] {
                ads->ShowInterstitial(advertisement);
            };
        }
        return [contest = this->template GetFeature<TContest>()] { contest->ClaimReward(); };
    }

    void OnViewLoaded() override {
        const auto* contest = this->template GetFeature<TContest>();
        const size_t place = contest->GetCurrentPlayerPosition();
        _reward = contest->GetRewardForPosition(place + 1);
        ShowEnd(contest->Board() ? contest->Board()->leaderboard : PlayerScores(), place);
        Base::OnViewLoaded();
        WobbleChest(*this->ViewParts().cards);
    }

    void OnClaimClick() override {
        CalmChest(*this->ViewParts().cards);
        Base::OnClaimClick();
    }

private:
    Items _reward;
};

}  // namespace vantrel

#pragma once

#include "game/goods/ads/ads_feature.h"
#include "game/goods/rewards/base_reward_popup.h"
#include "game/people/ranks/contest_feature.h"

namespace vantrel {

/// Lets a chest among the prizes be large, and wobble until it is taken.
void TrySetBigChestIcon(const PackageViewV2& prizes);
void TryStopTwiggleAnimation(const PackageViewV2& prizes);

/// The end of a contest: shows the best players and the player's place, and hands over what it brings, if
/// anything. An advertisement comes after a prize.
template <class TView, class TContest, InterstitialPlacement advertisement>
class ContestRewardController : public BaseRewardPopupController<TView> {
public:
    explicit ContestRewardController(ContestEnd end) : _end(std::move(end)) { this->ComesOnce = true; }

protected:
    using Base = BaseRewardPopupController<TView>;

    virtual void ShowEnd(const ContestEnd& end) = 0;

    Items Reward() const override { return _end.Reward(); }

    std::function<void()> Payment() override {
        auto* contest = this->template GetFeature<TContest>();
        this->Closed = [contest, hasReward = Reward().Any(), ads = this->template GetFeature<AdsFeature>()] {
            if (hasReward) ads->ShowInterstitial(advertisement);
            contest->ShowRewardPopup();  // another end may have come meanwhile
        };
        return [contest, end = _end] { contest->Pay(end); };
    }

    void OnViewLoaded() override {
        ShowEnd(_end);
        Base::OnViewLoaded();
        TrySetBigChestIcon(*this->ViewParts().cards);
    }

    void OnClaimClick() override {
        TryStopTwiggleAnimation(*this->ViewParts().cards);
        Base::OnClaimClick();
    }

private:
    const ContestEnd _end;
};

}  // namespace vantrel

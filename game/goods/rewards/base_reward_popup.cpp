#include "game/goods/rewards/base_reward_popup.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/net/internet_connection_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/goods/rewards/offered_button.h"

namespace vantrel {

void RewardPopupCore::OnViewLoaded() {
    const Parts parts = ViewParts();
    Listen(parts.claim, [this] { OnClaimClick(); });
    if (parts.doubleIt) {
        Listen(parts.doubleIt, [this] { OnClaimDoubleRewardClick(); });
        parts.doubleIt->Object().SetActive(!DoublingAd().empty());
        auto* internet = GetService<InternetConnectionService>();
        const auto update = [this, internet] {
            SetOffered(*ViewParts().doubleIt, internet->IsConnected(), "btn_second");
        };
        update();
        Listen(internet->OnConnectionSpeedChange, [update](ConnectionSpeed) { update(); });
    }
    if (parts.premiumSign) parts.premiumSign->SetActive(false);
    if (!IsDoubledByPass()) return parts.cards->Deal(Reward());
    parts.cards->Deal(Reward() * 0.5);
    Tweens& tweens = *GetBaseView()->Engine().tweens;
    if (parts.premiumSign)
        tweens.DelayedCall(GetBaseView(), parts.cards->PremiumShowDelay,
                           [sign = parts.premiumSign] { sign->SetActive(true); });
    tweens.DelayedCall(GetBaseView(), parts.cards->PremiumCounterDelay, [this] { CountUp(); });
}

void RewardPopupCore::CountUp() {
    if (!_isClaimed) ViewParts().cards->DoubleRewardsAnimation(Reward());
}

/// What was paid for with an advertisement is the player's, with or without this popup.
void RewardPopupCore::OnClaimDoubleRewardClick() {
    const auto show = WhileAlive([this] {
        ViewParts().doubleIt->Object().SetActive(false);
        CountUp();
    });
    GetFeature<AdsFeature>()->ShowRewardedToDouble(DoublingAd(),
                                                   [twice = Doubling(), show](const Result& result) {
                                                       if (result.Failed()) return;
                                                       twice();
                                                       show();
                                                   });
}

void RewardPopupCore::OnClaimClick() {
    if (std::exchange(_isClaimed, true)) return;
    const Parts parts = ViewParts();
    const Items reward = Reward();
    // Power-ups fly to a button that may lie just there.
    parts.claim->Object().SetActive(false);
    if (parts.doubleIt) parts.doubleIt->Object().SetActive(false);
    parts.cards->DoubleRewardsAnimation(reward, 0);  // for whoever did not wait until it had doubled
    CollectReward(reward, *parts.cards, Payment(), WhileAlive([this] { OnCurrencyAnimFinished(); }));
}

}  // namespace vantrel

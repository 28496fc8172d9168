#include "game/pastimes/daily/daily_challenge_outcome.h"

#include "framework/flow/timer_formatter.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/goods/shop/shop_feature.h"
#include "game/level/outcome/game_over_feature.h"
#include "game/pastimes/daily/daily_challenge_feature.h"

namespace vantrel {

void DailyChallengeCompletePopupController::OnViewLoaded() {
    DailyChallengeCompletePopupView& view = *View();
    TimerFormatter formatter;
    formatter.AutoTrim = true;
    formatter.MinUnitsAmount = 2;
    view._timeText->Translate("Your time: {0}",
                              std::vector<std::string>{formatter.FormatTime(_outcome.seconds)});
    view._rewardsView->Show(_outcome.reward);
    Listen(view._claimButton, [this] { OnClaimButtonClick(); });

    auto* feature = GetFeature<DailyChallengeFeature>();
    view._watchAdButton->Object().SetActive(feature->IsDoubleRewardAvailable());
    Listen(view._watchAdButton, [this, feature] {
        feature->DoubleReward(_outcome.reward, WhileAlive([this] {
                                  _outcome.reward = _outcome.reward * 2;
                                  View()->_watchAdButton->Object().SetActive(false);
                                  View()->_rewardsView->DoubleRewardsAnimation(_outcome.reward);
                              }));
    });
}

void DailyChallengeCompletePopupController::OnClaimButtonClick() {
    if (std::exchange(_isClosing, true)) return;
    DailyChallengeCompletePopupView& view = *View();
    view._claimButton->Object().SetActive(false);
    view._watchAdButton->Object().SetActive(false);
    Closed = [ads = GetFeature<AdsFeature>(), ending = GetFeature<GameOverFeature>()] {
        ads->ShowInterstitial(InterstitialPlacement::RewardDailyChallenge,
                              [ending] { ending->GoHomeScreen(); });
    };
    const auto pay = [feature = GetFeature<DailyChallengeFeature>()] { feature->DepositPlayReward(); };
    CollectReward(_outcome.reward, *view._rewardsView, pay, WhileAlive([this] { View()->Close(); }));
}

void DailyChallengeOverPopupController::OnViewLoaded() {
    DailyChallengeOverPopupView& view = *View();
    const bool isOutOfTime = _outcome.stoppedBy == StoppedBy::Time;
    view._outOfTime->SetActive(isOutOfTime);
    view._outOfSpace->Object().SetActive(!isOutOfTime);
    if (_outcome.stoppedBy == StoppedBy::Bomb) view._outOfSpace->Translate("A bomb went off");
    view._packageView->Show(_outcome.reward);
    ShowWhatWaits();
    auto* feature = GetFeature<DailyChallengeFeature>();
    ShowTry();
    Listen(feature->OnStateUpdated, [this] { ShowTry(); });
    const auto close = WhileAlive([this] { View()->Close(); });
    const auto play = [this, feature, close](const DailyTry& offered) {
        if (feature->PlayDailyChallenge(offered)) return close();
        ShowWhatWaits();
        GetFeature<ShopFeature>()->OfferCoins(View()->_playButton->Object(),
                                              OutOfCoinsReason::DailyChallenge);
    };
    const auto goHome = [this, close] {
        Closed = [ending = GetFeature<GameOverFeature>()] { ending->GoHomeScreen(); };
        close();
    };
    // Another day may begin, with another offer, while the coins still fly.
    Listen(view._playButton->_button,
           [this, play] { StartCurrencyAnim([play, offered = _offered] { play(offered); }); });
    Listen(view._playButton->_watchAdButton, [this, feature, close] {
        StartCurrencyAnim([=, this, offered = _offered] {
            ShowWhatWaits();
            feature->PlayDailyChallengeAfterAd(offered, close);
        });
    });
    Listen(view._homeButton, [this, goHome] { StartCurrencyAnim(goHome); });
}

/// What was won has been paid by the time at which the player comes back from the shop or an advertisement.
void DailyChallengeOverPopupController::ShowWhatWaits() {
    View()->_rewardsGroup->SetActive(_outcome.reward.Any());
    View()->_comfort->SetActive(!_outcome.reward.Any());
}

/// The shop may have sold the pass, which brings free tries.
void DailyChallengeOverPopupController::ShowTry() {
    const auto* feature = GetFeature<DailyChallengeFeature>();
    _offered = feature->NextTry();
    View()->_playButton->Show(_offered.Price(), feature->IsPlayLevelAdAvailable());
    View()->_playButton->ShowFreeTries(_offered.freeLeft, _offered.freeTotal);
}

/// Whatever the player does next: first, and once, they see what they have won arrive.
void DailyChallengeOverPopupController::StartCurrencyAnim(std::function<void()> next) {
    if (_isCollecting) return;
    const Items reward = std::exchange(_outcome.reward, {});
    if (!reward.Any()) return next();
    _isCollecting = true;
    const auto pay = [feature = GetFeature<DailyChallengeFeature>()] { feature->DepositPlayReward(); };
    CollectReward(reward, *View()->_packageView, pay, WhileAlive([this, next] {
                      _isCollecting = false;
                      next();
                  }));
}

}  // namespace vantrel

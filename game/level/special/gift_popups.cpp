#include "game/level/special/gift_popups.h"

#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/ads/daily_limit.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/level/special/gift_controller.h"
#include "game/level/special/gift_records.h"
#include "game/level/special/gift_tiles_feature.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void GiftTileClaimPopupController::OnViewLoaded() {
    View()->_packageView->Show(_items);
    View()->_watchAdButton->Object().SetActive(IsAdAvailable());
    Listen(View()->_watchAdButton, [this] { WatchAndDouble(); });
}

bool GiftTileClaimPopupController::IsAdAvailable() const {
    const auto& content = GetFeature<GameContentFeature>()->Content(&GiftSettings::surpriseSurprise).data;
    SurpriseSurpriseData& data = GetFeature<UserStateFeature>()->Part<GiftRecord>().surpriseSurpriseData;
    return GetFeature<AdsFeature>()->Offers().surpriseSurprise.doubleRewards &&
           IsLeftToday(data.lastDoubleRewardTime, data.doubleRewardsUsed,
                       content ? content->adSettings.maxDoubleRewardsPerCycle : 0);
}

void GiftTileClaimPopupController::WatchAndDouble() {
    const auto show = WhileAlive([this] {
        _watchAd = true;
        _items = _items * 2;
        View()->_packageView->Show(_items);
        View()->_watchAdButton->Object().SetActive(false);
    });
    GetFeature<AdsFeature>()->ShowRewardedToDouble(
        "Gift x2 Reward", [user = GetFeature<UserStateFeature>(), show](const Result& result) {
            if (result.Failed()) return;
            user->SaveTogether([user] {
                const auto gift = user->TakePendingGrant(GiftController::Grant);
                if (!gift) return;
                user->AddPendingGrant(GiftController::Grant, *gift * 2);
                ++user->Part<GiftRecord>().surpriseSurpriseData.doubleRewardsUsed;
            });
            show();
        });
}

void GiftTileClaimPopupController::OnPreClose() {
    GetFeature<GiftTilesFeature>()->DepositGifts();
    if (auto* analytics = GetService<IBIAnalyticsService>()) {
        analytics->EmitFlow(BIAnalyticsEvent::surprise_challenge, CurrencyFlowType::In, _items,
                            {{"number_of_taps", _startMoves}, {"watch_ad", _watchAd}});
    }
}

void GiftTileRefillPopupController::OnViewLoaded() {
    Listen(View()->_watchAdButton, [this] {
        GetFeature<AdsFeature>()->ShowRewarded("Surprise Surprise", WhileAlive([this](const Result& result) {
                                                   _adWatched = result.Success();
                                                   View()->Close();
                                               }));
    });
}

}  // namespace vantrel

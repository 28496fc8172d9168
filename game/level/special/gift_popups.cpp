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

Items GiftTileClaimPopupController::Reward() const { return _items * (*_watchAd ? 2 : 1); }

std::function<void()> GiftTileClaimPopupController::Payment() {
    return [gifts = GetFeature<GiftTilesFeature>()] { gifts->DepositGifts(); };
}

std::string GiftTileClaimPopupController::DoublingAd() const {
    const auto* content = GetFeature<GameContentFeature>()->Settings(&GiftSettings::surpriseSurprise);
    SurpriseSurpriseData& data = GetFeature<UserStateFeature>()->Part<GiftRecord>().surpriseSurpriseData;
    const bool isOffered = GetFeature<AdsFeature>()->Offers().surpriseSurprise.doubleRewards &&
                           IsLeftToday(data.lastDoubleRewardTime, data.doubleRewardsUsed,
                                       content ? content->adSettings.maxDoubleRewardsPerCycle : 0);
    return isOffered ? "Gift x2 Reward" : "";
}

std::function<void()> GiftTileClaimPopupController::Doubling() const {
    return [user = GetFeature<UserStateFeature>(), isDoubled = _watchAd] {
        user->SaveTogether([user, isDoubled] {
            *isDoubled = user->DoublePendingGrant(GiftController::Grant);
            if (*isDoubled) ++user->Part<GiftRecord>().surpriseSurpriseData.doubleRewardsUsed;
        });
    };
}

void GiftTileClaimPopupController::OnPreClose() {
    Payment()();
    TrackFlow(BIAnalyticsEvent::surprise_challenge, CurrencyFlowType::In, Reward(),
              {{"number_of_taps", _startMoves}, {"watch_ad", *_watchAd}});
}

void GiftTileRefillPopupController::OnViewLoaded() {
    Listen(View()->_watchAdButton, [this] {
        GetFeature<AdsFeature>()->ShowAd("Surprise Surprise", WhileAlive([this](const Result& result) {
                                             _adWatched = result.Success();
                                             View()->Close();
                                         }));
    });
}

}  // namespace vantrel

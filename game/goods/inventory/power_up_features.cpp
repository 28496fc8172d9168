#include "game/goods/inventory/power_up_features.h"

#include "framework/core/config_resolver.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

/// The server's price, else that of the build.
int PriceOf(const GameContentFeature* content, ConfigResolver* configs,
            SinglePowerUpConfiguration PowerUpConfigurations::*power, int PowerUpPricesConfig::*otherwise) {
    if (content && content->Content().powerups.data)
        return ((*content->Content().powerups.data).*power).price;
    const PowerUpPricesConfig* prices = configs ? configs->GetConfig<PowerUpPricesConfig>() : nullptr;
    return prices ? prices->*otherwise : PowerUpPricesConfig().*otherwise;
}

}  // namespace

Items PowerUpItemFeature::CurrencyPrice() const {
    Items price;
    price._coins = {{PriceInCoins()}};
    return price;
}

int64_t TimedPowerUpItemFeature::InfiniteSecondsLeft() const {
    const UserStateData* record = Record();
    return record ? DateTimeUtils::SecondsLeft(record->currencyData.*_expireTime) : 0;
}

void TimedPowerUpItemFeature::SetInfiniteTime(int64_t seconds) {
    UserStateData* record = Record();
    if (!record) return;
    int64_t& expireTime = record->currencyData.*_expireTime;
    expireTime = std::max(expireTime, DateTimeUtils::GenerateRelativeTimestamp()) + seconds * 1000;
    GetFeature<UserStateFeature>()->SaveUserData();
    OnInfiniteTimeExpireUpdated.Raise();
}

int UndoItemFeature::PriceInCoins() const {
    return PriceOf(GetFeature<GameContentFeature>(), Configs(), &PowerUpConfigurations::undo,
                   &PowerUpPricesConfig::undo);
}
int ShuffleItemFeature::PriceInCoins() const {
    return PriceOf(GetFeature<GameContentFeature>(), Configs(), &PowerUpConfigurations::shuffle,
                   &PowerUpPricesConfig::shuffle);
}
int ThreeOutItemFeature::PriceInCoins() const {
    return PriceOf(GetFeature<GameContentFeature>(), Configs(), &PowerUpConfigurations::threeOut,
                   &PowerUpPricesConfig::threeOut);
}
int JokerItemFeature::PriceInCoins() const {
    return PriceOf(GetFeature<GameContentFeature>(), Configs(), &PowerUpConfigurations::joker,
                   &PowerUpPricesConfig::joker);
}

}  // namespace vantrel

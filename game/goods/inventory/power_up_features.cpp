/*
 * Looks up a power-up's price and settings and keeps the time in which it is free. Member pointers
 * choose the setting and the expiry field, so one implementation serves several power-ups.
 */
#include "game/goods/inventory/power_up_features.h"

#include "game/ground/clock/date_time_utils.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

// The type needs a row in PowerUps, which names its part of the configuration. The lookup yields
// nullopt both when that part is absent and when the single value in it is.
int BasePowerUpFeature::Setting(std::optional<int> SinglePowerUpConfiguration::*setting) const {
    const auto find = [this, setting](const PowerUpConfigurations& all) {
        const auto& own = all.*PowerUpOf(Kind().type).settings;
        return own ? (*own).*setting : std::nullopt;
    };
    return GetFeature<GameContentFeature>()->SentOrPacked(&PowerUpSettings::powerups, find);
}

Items BasePowerUpFeature::CurrencyPrice() const {
    return Some(ItemType::Coins, Setting(&SinglePowerUpConfiguration::price));
}

int64_t TimedPowerUpItemFeature::InfiniteTimeLeft() const {
    const UserStateData* record = Record();
    return record ? DateTimeUtils::SecondsLeft(record->currencyData.*_expireTime) : 0;
}

void TimedPowerUpItemFeature::SetInfiniteTime(int64_t seconds) {
    UserStateData* record = Record();
    if (!record) return;
    int64_t& expireTime = record->currencyData.*_expireTime;
    // Counts on from the later of now and the old expiry, in milliseconds: 100 seconds left plus
    // 900 make 1000.
    expireTime = std::max(expireTime, DateTimeUtils::GenerateRelativeTimestamp()) + seconds * 1000;
    GetFeature<UserStateFeature>()->SaveUserData();
    OnInfiniteTimeExpireUpdated.Raise();
}

std::vector<StoredTime> TimedPowerUpItemFeature::StoredTimes() {
    return {{.name = std::string(Kind().variant),
             .time = Record()->currencyData.*_expireTime,
             .kind = StoredTime::Kind::Bought}};
}

}  // namespace vantrel

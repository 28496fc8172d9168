#include "game/goods/inventory/life_item_feature.h"

#include <algorithm>
#include <cmath>

#include "framework/core/config_resolver.h"
#include "framework/flow/timer_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

/// The record counts the start of the wait in 100 ns since the year 1.
constexpr int64_t TicksPerSecond = 10'000'000, TicksAt1970 = 621'355'968'000'000'000;
int64_t TicksNow() {
    return DateTimeUtils::GenerateRelativeTimestamp() * (TicksPerSecond / 1000) + TicksAt1970;
}

}  // namespace

const LifeItemConfig& LifeItemFeature::Config() const {
    static const LifeItemConfig usual;
    const auto* config = Configs()->GetConfig<LifeItemConfig>();
    return config ? *config : usual;
}

void LifeItemFeature::DepositAmount(int64_t amount) {
    BalanceItemFeature::DepositAmount(amount);
    ValidateLives();
}

void LifeItemFeature::ValidateLives(int passedSeconds) {
    UserStateData* record = Record();
    if (!record) return;
    SetAmount(std::clamp<int64_t>(GetAmount(), 0, MaxLives()));
    if (IsFull()) {
        StopWaiting();
        record->currencyData.lifeRechargeStart = 0;
        OnStartRecurrenceTimer.Raise(0);
    } else if (!_recurrenceTimer) {
        _remainingTime = std::max(LifeRecurrenceTime() - passedSeconds, 1);
        record->currencyData.lifeRechargeStart = TicksNow() - passedSeconds * TicksPerSecond;
        TimerService::Options options;
        options.timeMode = TimerService::TimeMode::RealTime;
        options.mode = TimerService::Mode::PerSecondUpdate;
        options.onTick = [this](float left) { _remainingTime = static_cast<int>(std::lround(left)); };
        _recurrenceTimer = GetService<TimerService>()->StartTimer(
            static_cast<float>(_remainingTime),
            [this] {
                Tell(BIAnalyticsEvent::add_life);
                Recharge();
                OnLifeReturned.Raise();
            },
            std::move(options));
        OnStartRecurrenceTimer.Raise(_remainingTime);
    }
    OnItemUpdate.Raise(*this);
}

void LifeItemFeature::StopWaiting() {
    TimerService::StopTimer(std::exchange(_recurrenceTimer, nullptr));
    _remainingTime = 0;
}

void LifeItemFeature::Recharge() {
    StopWaiting();
    const int64_t start = Record()->currencyData.lifeRechargeStart;
    const int64_t passed =
        start > 0 ? std::max<int64_t>((TicksNow() - start + TicksPerSecond / 2) / TicksPerSecond, 0) : 0;
    SetAmount(GetAmount() + passed / LifeRecurrenceTime());
    ValidateLives(static_cast<int>(passed % LifeRecurrenceTime()));
}

int64_t LifeItemFeature::InfiniteLivesTimeLeft() const {
    const UserStateData* record = Record();
    return record ? DateTimeUtils::SecondsLeft(record->infiniteLivesExpireTime) : 0;
}

void LifeItemFeature::SetInfiniteFor(int64_t seconds) {
    UserStateData* record = Record();
    if (!record) return;
    int64_t& expireTime = record->infiniteLivesExpireTime;
    expireTime = std::max(expireTime, DateTimeUtils::GenerateRelativeTimestamp()) + seconds * 1000;
    GetFeature<UserStateFeature>()->SaveUserData();
    OnInfiniteTimeExpireUpdated.Raise();
}

std::vector<StoredTime> LifeItemFeature::StoredTimes() {
    return {{.name = "lives", .time = Record()->infiniteLivesExpireTime, .kind = StoredTime::Kind::Bought}};
}

void LifeItemFeature::Dispose() {
    StopWaiting();
    BalanceItemFeature::Dispose();
}

void InfiniteLivesItemFeature::DepositAmount(int64_t minutes) {
    GetFeature<LifeItemFeature>()->SetInfiniteFor(minutes * 60);
}

std::vector<TesterCommand> LifeItemFeature::Commands() {
    return {{"add_life", "N", [this](const std::string& amount) {
                 GetService<InventoryService>()->Deposit(Some(ItemType::Lives, NumberIn(amount)));
             }}};
}

}  // namespace vantrel

/*
 * Keeps the stock of lives between zero and a maximum and gives them back over time. Recharge
 * turns the time since the stored start into whole lives and hands the rest to ValidateLives,
 * which limits the amount and starts or ends the wait. The timer calls Recharge again when it
 * ends, so the two form a loop until the lives are full. Infinite time is a separate expiry in the
 * same record and leaves the amount alone.
 */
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

const LifeItemConfig& LifeItemFeature::Config() const {
    return Configs()->GetConfigOrUsual<LifeItemConfig>();
}

void LifeItemFeature::DepositAmount(int64_t amount) {
    BalanceItemFeature::DepositAmount(amount);
    ValidateLives();
}

// A deposit that leaves lives missing doesn't restart a wait that is already running, so its
// progress is kept.
void LifeItemFeature::ValidateLives(int passedSeconds) {
    UserStateData* record = Record();
    if (!record) return;
    SetAmount(std::clamp<int64_t>(GetAmount(), 0, MaxLives()));
    if (IsFull()) {
        StopWaiting();
        // Without a start, Recharge counts no time, so a period spent with full lives earns
        // nothing later.
        record->currencyData.lifeRechargeStart = 0;
        OnStartRecurrenceTimer.Raise(0);
    } else if (!_recurrenceTimer) {
        _remainingTime = std::max(LifeRecurrenceTime() - passedSeconds, 1);
        // The start is moved back by the seconds already served, so the next count from it
        // includes them.
        record->currencyData.lifeRechargeStart =
            ToTicks(DateTimeUtils::GenerateRelativeTimestamp(-passedSeconds));
        TimerService::Options options;
        options.timeMode = TimerService::TimeMode::RealTime;
        options.mode = TimerService::Mode::PerSecondUpdate;
        options.onTick = [this](float left) {
            _remainingTime = std::max(static_cast<int>(std::lround(left)), 1);  // 0 says that none is missing
        };
        _recurrenceTimer = GetService<TimerService>()->StartTimer(
            static_cast<float>(_remainingTime),
            [this] {
                TrackEvent(BIAnalyticsEvent::add_life);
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

// The old timer must go first, since ValidateLives begins a wait only when there is none. With
// 1800 seconds per life and 4000 passed, this gives 2 lives and carries over 400 seconds, which
// leaves a wait of 1400.
void LifeItemFeature::Recharge() {
    StopWaiting();
    const int64_t start = Record()->currencyData.lifeRechargeStart;
    const int64_t passedMs = start > 0 ? DateTimeUtils::GenerateRelativeTimestamp() - FromTicks(start) : 0;
    // Rounded to the nearest second, so a timer that ends after 1799.6 seconds still counts as
    // 1800. A clock that went back counts as 0.
    const int64_t passed = std::max<int64_t>((passedMs + 500) / 1000, 0);
    SetAmount(GetAmount() + passed / LifeRecurrenceTime());
    ValidateLives(static_cast<int>(passed % LifeRecurrenceTime()));
}

bool LifeItemFeature::IsEnoughToPlay() const {
    return GetAmount() > 0 || IsInfiniteLives() || GetFeature<UserStateFeature>()->IsFirstLogin();
}

int64_t LifeItemFeature::InfiniteLivesTimeLeft() const {
    const UserStateData* record = Record();
    return record ? DateTimeUtils::SecondsLeft(record->infiniteLivesExpireTime) : 0;
}

void LifeItemFeature::SetInfiniteFor(int64_t seconds) {
    UserStateData* record = Record();
    if (!record) return;
    int64_t& expireTime = record->infiniteLivesExpireTime;
    // Time still left is extended, while an expiry in the past counts from now: 600 seconds left
    // plus 1800 make 2400.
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

#pragma once

#include <memory>

#include "framework/core/config.h"
#include "game/goods/inventory/base_item_feature.h"
#include "game/ground/clock/stored_time.h"
#include "game/ground/debug/tester_commands.h"

namespace vantrel {

class Timer;

struct LifeItemConfig : BaseFeatureConfig {
    int _lifeRecurrenceTime = 1800;  ///< seconds until one comes back
    int _maxLives = 5;

    std::string Fault() const {
        if (_maxLives < 1) return "nobody could play without a life";
        return _lifeRecurrenceTime < 1 ? "a life needs a second at least" : "";
    }
};
BOOST_DESCRIBE_STRUCT(LifeItemConfig, (BaseFeatureConfig), (_lifeRecurrenceTime, _maxLives))

/// The player's lives. They come back one by one, also while the game is closed, up to a few; for a while
/// they can be infinite.
class LifeItemFeature : public BalanceItemFeature, public IKeepsTimes, public ITesterCommands {
public:
    LifeItemFeature() : BalanceItemFeature(ItemType::Lives) {}

    int MaxLives() const { return Config()._maxLives; }
    int LifeRecurrenceTime() const { return Config()._lifeRecurrenceTime; }
    bool IsFull() const { return GetAmount() == MaxLives(); }
    /// The seconds until the next life, 0 when there is nothing to wait for.
    int RemainingTime() const { return _remainingTime; }
    /// Raised with the seconds of the wait that begins, or with 0 when the lives are full.
    Event<int> OnStartRecurrenceTimer;
    /// Raised when a life has come back while the player was here.
    Event<> OnLifeReturned;

    /// Whether the player may begin a level that takes a life. Beginners always may, since they have no other
    /// way on.
    bool IsEnoughToPlay() const;
    bool IsInfiniteLives() const { return InfiniteLivesTimeLeft() > 1; }
    int64_t InfiniteLivesTimeLeft() const;
    void SetInfiniteFor(int64_t seconds);
    Event<> OnInfiniteTimeExpireUpdated;

    std::vector<StoredTime> StoredTimes() override;
    std::vector<TesterCommand> Commands() override;
    void Dispose() override;

protected:
    void DepositAmount(int64_t amount) override;
    void OnUserStateFetched() override { Recharge(); }

private:
    const LifeItemConfig& Config() const;
    /// Brings the amount within its limits and starts or ends the wait, of which `passedSeconds` are over
    /// already.
    void ValidateLives(int passedSeconds = 0);
    /// Gives a life for each period that is over, also while the game was closed or the device asleep.
    void Recharge();
    void StopWaiting();

    std::shared_ptr<Timer> _recurrenceTimer;
    int _remainingTime = 0;
};

/// An item: minutes in which the lives are infinite.
class InfiniteLivesItemFeature : public BaseItemCurrencyFeature {
public:
    InfiniteLivesItemFeature() : BaseItemCurrencyFeature(ItemType::InfiniteLives) {}

protected:
    void DepositAmount(int64_t minutes) override;
};

}  // namespace vantrel

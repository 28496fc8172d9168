#pragma once

#include <algorithm>

#include "game/goods/inventory/base_item_feature.h"
#include "game/goods/inventory/out_of_coins_reason.h"
#include "game/goods/inventory/power_up_records.h"
#include "game/ground/clock/stored_time.h"

namespace vantrel {

/// What sets one power-up apart from the others outside of a level. What it does there stands in
/// board_power_ups.cpp.
struct PowerUpKind {
    ItemType type;
    std::optional<SinglePowerUpConfiguration> PowerUpConfigurations::*settings;
    OutOfCoinsReason tooDear;  ///< what is reported when there are too few coins for it
};

/// All power-ups, in the order in which players come to know them.
inline constexpr PowerUpKind PowerUps[] = {
    {ItemType::UndoPowerUp, &PowerUpConfigurations::undo, OutOfCoinsReason::Undo},
    {ItemType::ThreeOutPowerUp, &PowerUpConfigurations::threeOut, OutOfCoinsReason::ThreeOut},
    {ItemType::ShufflePowerUp, &PowerUpConfigurations::shuffle, OutOfCoinsReason::Shuffle},
    {ItemType::JokerPowerUp, &PowerUpConfigurations::joker, OutOfCoinsReason::Joker}};

constexpr const PowerUpKind& PowerUpOf(ItemType type) {
    return *std::ranges::find(PowerUps, type, &PowerUpKind::type);
}

/// A power-up, which helps the player in a level. There is a stock of it, and for some of them a time in
/// which it costs nothing.
class BasePowerUpFeature : public BalanceItemFeature {
public:
    using BalanceItemFeature::BalanceItemFeature;

    bool IsInfinite() const { return InfiniteTimeLeft() > 1; }
    virtual int64_t InfiniteTimeLeft() const { return 0; }
    Event<> OnInfiniteTimeExpireUpdated;

    /// The level from which there are any.
    int UnlockLevel() const { return Setting(&SinglePowerUpConfiguration::unlockLevel); }
    /// What one more costs.
    Items CurrencyPrice() const;

private:
    int Setting(std::optional<int> SinglePowerUpConfiguration::*setting) const;
};

/// A power-up that can be infinite for a while.
class TimedPowerUpItemFeature : public BasePowerUpFeature, public IKeepsTimes {
public:
    TimedPowerUpItemFeature(ItemType type, ItemType infinite)
        : BasePowerUpFeature(type), _expireTime(KindOf(infinite).endlessUntil) {}

    int64_t InfiniteTimeLeft() const override;
    /// Adds to the time that is left.
    void SetInfiniteTime(int64_t seconds);
    std::vector<StoredTime> StoredTimes() override;

protected:
    void OnUserStateFetched() override {}  ///< their buttons come later than the record

private:
    const ItemKind::Balance _expireTime;
};

class UndoItemFeature : public TimedPowerUpItemFeature {
public:
    UndoItemFeature() : TimedPowerUpItemFeature(ItemType::UndoPowerUp, ItemType::InfiniteUndoPowerUp) {}
};

class ShuffleItemFeature : public TimedPowerUpItemFeature {
public:
    ShuffleItemFeature()
        : TimedPowerUpItemFeature(ItemType::ShufflePowerUp, ItemType::InfiniteShufflePowerUp) {}
};

class ThreeOutItemFeature : public TimedPowerUpItemFeature {
public:
    ThreeOutItemFeature()
        : TimedPowerUpItemFeature(ItemType::ThreeOutPowerUp, ItemType::InfiniteThreeOutPowerUp) {}
};

class JokerItemFeature : public BasePowerUpFeature {
public:
    JokerItemFeature() : BasePowerUpFeature(ItemType::JokerPowerUp) {}
};

/// An item: minutes in which a power-up costs nothing.
template <class TPowerUp, ItemType Type>
class BaseInfinitePowerUpFeature : public BaseItemCurrencyFeature {
public:
    BaseInfinitePowerUpFeature() : BaseItemCurrencyFeature(Type) {}

protected:
    void DepositAmount(int64_t minutes) override { GetFeature<TPowerUp>()->SetInfiniteTime(minutes * 60); }
};
using InfiniteUndoItemFeature = BaseInfinitePowerUpFeature<UndoItemFeature, ItemType::InfiniteUndoPowerUp>;
using InfiniteShuffleItemFeature =
    BaseInfinitePowerUpFeature<ShuffleItemFeature, ItemType::InfiniteShufflePowerUp>;
using InfiniteThreeOutItemFeature =
    BaseInfinitePowerUpFeature<ThreeOutItemFeature, ItemType::InfiniteThreeOutPowerUp>;

}  // namespace vantrel

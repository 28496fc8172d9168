#pragma once

#include "framework/core/config.h"
#include "game/goods/inventory/item_feature.h"

namespace vantrel {

/// A help that a player can use in a level. There is a stock of it, and for some of them a time in which it
/// costs nothing.
class PowerUpItemFeature : public BalanceItemFeature {
public:
    using BalanceItemFeature::BalanceItemFeature;

    bool IsInfinite() const { return InfiniteSecondsLeft() > 1; }
    virtual int64_t InfiniteSecondsLeft() const { return 0; }
    Event<> OnInfiniteTimeExpireUpdated;

    /// What one more costs.
    Items CurrencyPrice() const;

protected:
    virtual int PriceInCoins() const = 0;
};

/// Prices for when the server has none.
struct PowerUpPricesConfig : BaseFeatureConfig {
    int undo = 900, shuffle = 900, threeOut = 1200, joker = 1500;
};
BOOST_DESCRIBE_STRUCT(PowerUpPricesConfig, (BaseFeatureConfig), (undo, shuffle, threeOut, joker))

/// The three that can be infinite.
class TimedPowerUpItemFeature : public PowerUpItemFeature {
public:
    TimedPowerUpItemFeature(ItemType type, List list, Balance stock, Balance expireTime)
        : PowerUpItemFeature(type, list, stock), _expireTime(expireTime) {}

    int64_t InfiniteSecondsLeft() const override;
    /// On top of what is left.
    void SetInfiniteTime(int64_t seconds);

protected:
    void OnUserStateFetched() override {}  ///< their buttons come later than the record

private:
    const Balance _expireTime;
};

class UndoItemFeature : public TimedPowerUpItemFeature {
public:
    UndoItemFeature()
        : TimedPowerUpItemFeature(ItemType::UndoPowerUp, &Items::_undoPowerUps,
                                  &UserCurrencyData::undoPowerUps,
                                  &UserCurrencyData::infiniteUndoPuExpireTime) {}

protected:
    int PriceInCoins() const override;
};

class ShuffleItemFeature : public TimedPowerUpItemFeature {
public:
    ShuffleItemFeature()
        : TimedPowerUpItemFeature(ItemType::ShufflePowerUp, &Items::_shufflePowerUps,
                                  &UserCurrencyData::shufflePowerUps,
                                  &UserCurrencyData::infiniteShufflePuExpireTime) {}

protected:
    int PriceInCoins() const override;
};

class ThreeOutItemFeature : public TimedPowerUpItemFeature {
public:
    ThreeOutItemFeature()
        : TimedPowerUpItemFeature(ItemType::ThreeOutPowerUp, &Items::_threeOutPowerUps,
                                  &UserCurrencyData::threeOutPowerUps,
                                  &UserCurrencyData::infiniteThreeOutPuExpireTime) {}

protected:
    int PriceInCoins() const override;
};

class JokerItemFeature : public PowerUpItemFeature {
public:
    JokerItemFeature()
        : PowerUpItemFeature(ItemType::JokerPowerUp, &Items::_jokerPowerUps,
                             &UserCurrencyData::jokerPowerUps) {}

protected:
    int PriceInCoins() const override;
};

/// Minutes in which a power-up costs nothing.
template <class TPowerUp>
class InfinitePowerUpFeature : public CurrencyItemFeature {
public:
    using CurrencyItemFeature::CurrencyItemFeature;

protected:
    void DepositAmount(int64_t minutes) override { GetFeature<TPowerUp>()->SetInfiniteTime(minutes * 60); }
};

class InfiniteUndoItemFeature : public InfinitePowerUpFeature<UndoItemFeature> {
public:
    InfiniteUndoItemFeature()
        : InfinitePowerUpFeature(ItemType::InfiniteUndoPowerUp, &Items::_infiniteUndoPowerUps) {}
};

class InfiniteShuffleItemFeature : public InfinitePowerUpFeature<ShuffleItemFeature> {
public:
    InfiniteShuffleItemFeature()
        : InfinitePowerUpFeature(ItemType::InfiniteShufflePowerUp, &Items::_infiniteShufflePowerUps) {}
};

class InfiniteThreeOutItemFeature : public InfinitePowerUpFeature<ThreeOutItemFeature> {
public:
    InfiniteThreeOutItemFeature()
        : InfinitePowerUpFeature(ItemType::InfiniteThreeOutPowerUp, &Items::_infiniteThreeOutPowerUps) {}
};

}  // namespace vantrel

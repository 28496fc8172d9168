#pragma once

#include <functional>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "game/ground/debug/tester_commands.h"
#include "game/ground/items/item_kinds.h"
#include "game/player/user/user_state_data.h"

namespace vantrel {

/// Keeps one kind of item for the player: it knows how much there is and what becomes of a deposit.
class BaseItemFeature : public BaseFeature {
public:
    explicit BaseItemFeature(ItemType type) : _kind(KindOf(type)) {}

    const ItemKind& Kind() const { return _kind; }
    virtual int64_t GetAmount() const { return 0; }

    /// Raised after each entry of a deposit, and whenever the amount changes by itself.
    Event<BaseItemFeature&> OnItemUpdate;
    /// Raised once after a deposit that held something of this kind.
    Event<> OnDepositComplete;

    virtual void Deposit(const Items& items) = 0;
    virtual bool CanWithdraw(const Items& items) const = 0;

    void Dispose() override {
        OnItemUpdate.Clear();
        BaseFeature::Dispose();
    }

private:
    const ItemKind& _kind;
};

/// An item that comes in plain amounts, as most kinds do.
class BaseItemCurrencyFeature : public BaseItemFeature {
public:
    using BaseItemFeature::BaseItemFeature;

    void Deposit(const Items& items) final;
    /// Whether there is enough for all entries together.
    bool CanWithdraw(const Items& items) const final;

protected:
    virtual void DepositAmount(int64_t amount) = 0;
};

/// An item of which the player's record keeps an amount.
class BalanceItemFeature : public BaseItemCurrencyFeature {
public:
    using BaseItemCurrencyFeature::BaseItemCurrencyFeature;

    /// How much the player has, 0 until the record is loaded.
    int64_t GetAmount() const override;

protected:
    void Initialize() override;
    void DepositAmount(int64_t amount) override { SetAmount(GetAmount() + amount); }
    void SetAmount(int64_t amount);
    virtual void OnUserStateFetched() { OnItemUpdate.Raise(*this); }
    /// The player's record, none until it is loaded.
    UserStateData* Record() const;
};

/// An item of which there is a stock, and nothing more to say.
template <ItemType Type>
class StockItemFeature : public BalanceItemFeature {
public:
    StockItemFeature() : BalanceItemFeature(Type) {}
};
using CloverItemFeature = StockItemFeature<ItemType::Clovers>;
using CrownItemFeature = StockItemFeature<ItemType::Crown>;

class CoinItemFeature : public StockItemFeature<ItemType::Coins>, public ITesterCommands {
public:
    std::vector<TesterCommand> Commands() override;
};

/// The symbols of the yin and yang event, which gets whatever is deposited.
class YinYangItemFeature : public BaseItemCurrencyFeature {
public:
    YinYangItemFeature() : BaseItemCurrencyFeature(ItemType::YinYang) {}

    /// Adds symbols to the event, which sets this.
    std::function<void(int64_t)> AddCollectedSymbols;

protected:
    void DepositAmount(int64_t amount) override;
};

/// The pieces of the jigsaw event, counted by their numbers.
class PuzzlePieceItemFeature : public BaseItemFeature {
public:
    PuzzlePieceItemFeature() : BaseItemFeature(ItemType::PuzzlePiece) {}

    /// Gives a number to a piece without one. The event sets this.
    std::function<int()> ChooseMissingPiece;

    void Deposit(const Items& items) override;
    bool CanWithdraw(const Items& items) const override { return items._puzzlePieces.empty(); }

private:
    void Add(const PuzzlePieceItem& piece);
};

}  // namespace vantrel

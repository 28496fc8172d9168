#pragma once

#include <span>
#include <string_view>

#include "game/ground/items/items.h"

namespace vantrel {

/// All that sets one kind of thing that a player can win apart from the others. Whoever reads, pays, shows or
/// reports rewards goes through these rows and names no kind.
///
/// To add a kind:
/// 1. In items.h, name it in `ItemType` and give it a list in `Items`, and a stock if the player keeps some.
/// 2. In item_kinds.cpp, write its row at the place where a reward is to reach it.
/// 3. Where your feature opens, add it to the inventory: a `StockItemFeature`, or a `BaseItemFeature` of its
///    own that says what else becomes of it.
struct ItemKind {
    using List = std::vector<Currency> Items::*;
    using Balance = int64_t UserCurrencyData::*;

    ItemType type{};
    List list = nullptr;  ///< none for chests and puzzle pieces, whose entries say more than an amount
    std::string_view sentAs, variant;  ///< the server's words for it; none if it never sends any
    const char* icon = "";
    const char* sound = "sfx_coinCounter";  ///< when it lands at its counter
    bool isTime = false;                    ///< counted in minutes
    Balance stock = nullptr;         ///< what the player keeps a stock of, and nothing else, can be paid with
    Balance endlessUntil = nullptr;  ///< until then it costs nothing
    std::string_view reportedAs, reportedIn, reportedOut;  ///< in analytics: what there is, comes and goes

    int64_t AmountIn(const Items& items) const;
};

/// All rows, in the order in which a reward reaches the player and is shown.
std::span<const ItemKind> ItemKinds();
const ItemKind& KindOf(ItemType type);
/// The row of what the server calls so; none for what the game does not know.
const ItemKind* KindSentAs(std::string_view type, std::string_view variant);

/// A reward, or a price, of one kind.
Items Some(ItemType type, int64_t amount = 1);

}  // namespace vantrel

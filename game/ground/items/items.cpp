/*
 * Does the arithmetic on rewards and prices and turns what the server sends into `Items`. Sums and
 * products walk the rows of `ItemKinds` and reach the lists through their member pointers; chests
 * and puzzle pieces have no such pointer and are handled by name. Chests hold `Items` of their
 * own, so adding, scaling, checking and reading all recurse. `FromGameContentItems` drops unknown
 * kinds, which is why `KnownOr` asks `CanBeGiven` first.
 */
#include "game/ground/items/items.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/base/log.h"
#include "game/ground/items/item_kinds.h"

namespace vantrel {

namespace {

int64_t Scaled(int64_t amount, double factor) {
    const double product = std::nearbyint(static_cast<double>(amount) * factor);
    constexpr double limit = 9.2e18;
    return static_cast<int64_t>(std::clamp(product, -limit, limit));
}

/// Entry i of the sum has both amounts; whatever else it says comes from the first list that has it.
template <class Entry>
std::vector<Entry> Sum(const std::vector<Entry>& a, const std::vector<Entry>& b) {
    std::vector<Entry> sum = a;
    for (size_t i = 0; i < b.size(); ++i) {
        if (i >= sum.size()) {
            sum.push_back(b[i]);
            continue;
        }
        sum[i]._amount += b[i]._amount;
        // The contents of two chests at the same place are merged by `operator+`, which comes back
        // to `Sum` for their lists.
        if constexpr (std::is_same_v<Entry, ChestItem>) sum[i]._items = sum[i]._items + b[i]._items;
    }
    return sum;
}

}  // namespace

// Defaulted here and not in the class, because `Items` holds a vector of `ChestItem`, which is
// still incomplete there: a `ChestItem` contains an `Items` in turn.
Items::Items() = default;
Items::Items(const Items&) = default;
Items::Items(Items&&) noexcept = default;
Items& Items::operator=(const Items&) = default;
Items& Items::operator=(Items&&) noexcept = default;
Items::~Items() = default;

bool Items::Any() const {
    return std::ranges::any_of(ItemKinds(),
                               [this](const ItemKind& kind) { return kind.AmountIn(*this) > 0; });
}

bool Items::HasChest() const { return KindOf(ItemType::Chest).AmountIn(*this) > 0; }

Items operator+(const Items& a, const Items& b) {
    Items sum;
    for (const ItemKind& kind : ItemKinds()) {
        if (kind.list) sum.*kind.list = Sum(a.*kind.list, b.*kind.list);
    }
    sum._chests = Sum(a._chests, b._chests);
    sum._puzzlePieces = Sum(a._puzzlePieces, b._puzzlePieces);
    return sum;
}

Items operator*(const Items& items, double factor) {
    Items product = items;
    for (const ItemKind& kind : ItemKinds()) {
        // The product began as a copy, so what is skipped here keeps its amounts.
        if (!kind.list || kind.type == ItemType::NoAds) continue;
        for (Currency& entry : product.*kind.list) entry._amount = Scaled(entry._amount, factor);
    }
    for (ChestItem& chest : product._chests) {
        chest._amount = Scaled(chest._amount, factor);
        chest._items = chest._items * factor;
    }
    return product;
}

/// Tells of each word once, since the server says the same again and again.
static void TellOfUnknown(const ItemGameContent& entry) {
    static std::set<std::string> told;
    const std::string word = entry.type + (entry.variant.empty() ? "" : " " + entry.variant);
    if (entry.type.empty() || !told.insert(word).second) return;
    Log({.type = LogType::Warning,
         .message = "a reward or price that the game does not know",
         .metaData = word});
}

bool AreAllKnown(const std::vector<ItemGameContent>& entries) {
    // Stops at the first unknown entry, so later ones aren't logged by this call. An entry without
    // contents passes, since `all_of` is true for an empty list.
    return std::ranges::all_of(entries, [](const ItemGameContent& entry) {
        if (KindSentAs(entry.type, entry.variant)) return AreAllKnown(entry.contents);
        TellOfUnknown(entry);
        return false;
    });
}

bool CanBeGiven(const std::vector<ItemGameContent>& entries) {
    const bool isSomething = std::ranges::any_of(entries, [](const ItemGameContent& entry) {
        // For an entry with contents its own amount is ignored: a chest with amount 1 that holds 0
        // coins counts as nothing.
        return entry.contents.empty() ? entry.amount != 0 : CanBeGiven(entry.contents);
    });
    return AreAllKnown(entries) && (isSomething || entries.empty());
}

Items FromGameContentItems(const std::vector<ItemGameContent>& entries) {
    Items items;
    for (const ItemGameContent& entry : entries) {
        const ItemKind* kind = KindSentAs(entry.type, entry.variant);
        if (!kind) {
            TellOfUnknown(entry);
            continue;
        }
        if (kind->list) {
            (items.*kind->list).push_back({entry.amount});
        } else if (kind->type == ItemType::Chest) {
            // Each is given once, so it doesn't promise more.
            items._chests.push_back({1, entry.skin, FromGameContentItems(entry.contents)});
        } else {
            // Puzzle pieces are the one other row without a list; a further row of that sort would
            // land here too.
            items._puzzlePieces.push_back({entry.amount, 0});
        }
    }
    return items;
}

Items KnownOr(const std::vector<ItemGameContent>& sent, const Items& own) {
    // An empty list passes `CanBeGiven`, so it yields empty `Items` and not the game's own reward.
    return CanBeGiven(sent) ? FromGameContentItems(sent) : own;
}

}  // namespace vantrel

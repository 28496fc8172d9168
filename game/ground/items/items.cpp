#include "game/ground/items/items.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace vantrel {

namespace {

using List = std::vector<Currency> Items::*;

constexpr List SeenKinds[] = {&Items::_coins,
                              &Items::_clovers,
                              &Items::_lives,
                              &Items::_crowns,
                              &Items::_undoPowerUps,
                              &Items::_shufflePowerUps,
                              &Items::_threeOutPowerUps,
                              &Items::_jokerPowerUps};
constexpr List TimedKinds[] = {&Items::_infiniteLives, &Items::_infiniteUndoPowerUps,
                               &Items::_infiniteShufflePowerUps, &Items::_infiniteThreeOutPowerUps,
                               &Items::_noAds};

template <class Action>
void ForEachCurrency(Action action) {
    for (const List list : SeenKinds) action(list);
    for (const List list : TimedKinds) action(list);
    action(&Items::_yinYang);
}

template <class Entry>
bool HasAny(const std::vector<Entry>& entries) {
    return std::any_of(entries.begin(), entries.end(), [](const Entry& entry) { return entry._amount > 0; });
}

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
        if constexpr (std::is_same_v<Entry, ChestItem>) sum[i]._items = sum[i]._items + b[i]._items;
    }
    return sum;
}

}  // namespace

Items::Items() = default;
Items::Items(const Items&) = default;
Items::Items(Items&&) noexcept = default;
Items& Items::operator=(const Items&) = default;
Items& Items::operator=(Items&&) noexcept = default;
Items::~Items() = default;

bool Items::Any() const {
    const auto has = [this](List list) { return HasAny(this->*list); };
    return HasChest() || std::any_of(std::begin(SeenKinds), std::end(SeenKinds), has) ||
           std::any_of(std::begin(TimedKinds), std::end(TimedKinds), has);
}

bool Items::HasChest() const { return HasAny(_chests); }

int Items::Count() const {
    return static_cast<int>(std::count_if(std::begin(SeenKinds), std::end(SeenKinds),
                                          [this](List list) { return HasAny(this->*list); })) +
           (HasChest() ? 1 : 0);
}

Items operator+(const Items& a, const Items& b) {
    Items sum;
    ForEachCurrency([&](List list) { sum.*list = Sum(a.*list, b.*list); });
    sum._chests = Sum(a._chests, b._chests);
    sum._puzzlePieces = Sum(a._puzzlePieces, b._puzzlePieces);
    return sum;
}

Items operator*(const Items& items, double factor) {
    Items product = items;
    ForEachCurrency([&](List list) {
        for (Currency& entry : product.*list) entry._amount = Scaled(entry._amount, factor);
    });
    for (ChestItem& chest : product._chests) {
        chest._amount = Scaled(chest._amount, factor);
        chest._items = chest._items * factor;
    }
    return product;
}

int64_t TotalOf(const std::vector<Currency>& entries) {
    int64_t total = 0;
    for (const Currency& entry : entries) total += entry._amount;
    return total;
}

Items FromGameContentItems(const std::vector<ItemGameContent>& entries) {
    static const struct {
        std::string_view type, variant;
        List list;
    } kinds[] = {{"coin", "", &Items::_coins},
                 {"flower", "", &Items::_clovers},
                 {"life", "", &Items::_lives},
                 {"crown", "", &Items::_crowns},
                 {"infiniteLives", "", &Items::_infiniteLives},
                 {"noAd", "", &Items::_noAds},
                 {"yingYang", "", &Items::_yinYang},
                 {"powerup", "shuffle", &Items::_shufflePowerUps},
                 {"powerup", "threeOut", &Items::_threeOutPowerUps},
                 {"powerup", "undo", &Items::_undoPowerUps},
                 {"infinitePowerups", "shuffle", &Items::_infiniteShufflePowerUps},
                 {"infinitePowerups", "threeOut", &Items::_infiniteThreeOutPowerUps},
                 {"infinitePowerups", "undo", &Items::_infiniteUndoPowerUps}};
    Items items;
    for (const ItemGameContent& entry : entries) {
        if (entry.type == "puzzlePiece") items._puzzlePieces.push_back({entry.amount, 0});
        if (entry.type == "chest")
            items._chests.push_back({entry.amount, entry.skin, FromGameContentItems(entry.contents)});
        for (const auto& kind : kinds) {
            if (entry.type != kind.type || (!kind.variant.empty() && entry.variant != kind.variant)) continue;
            (items.*kind.list).push_back({entry.amount});
        }
    }
    return items;
}

}  // namespace vantrel

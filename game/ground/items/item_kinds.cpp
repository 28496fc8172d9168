/*
 * Holds one constant table of item kinds and the lookups that search it. A row ties an `ItemType`
 * to its list in `Items`, its balance in `UserCurrencyData` and its words for server and
 * analytics, with pointers to members for the first two. Callers walk the rows with `ItemKinds`,
 * or find one by type with `KindOf` or by the server's words with `KindSentAs`. Amounts are read
 * and written through the same pointers, so a kind with a list needs no branch of its own here.
 */
#include "game/ground/items/item_kinds.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>

namespace vantrel {

namespace {

using Owned = UserCurrencyData;

// A field left out keeps its default from `ItemKind`, and the code relies on that: no list means
// that the entries have a type of their own, and no `sentAs`, as for the joker, means that
// `KindSentAs` never finds the row. Rows that share `sentAs` need different variants, or the first
// would hide the second.
constexpr ItemKind Kinds[] = {
    {.type = ItemType::Coins,
     .list = &Items::_coins,
     .sentAs = "coin",
     .icon = "icon_coin",
     .sound = "sfx_coin",
     .stock = &Owned::coins,
     .reportedAs = "currency_coin",
     .reportedIn = "coin_in",
     .reportedOut = "coin_out"},
    {.type = ItemType::Clovers,
     .list = &Items::_clovers,
     .sentAs = "flower",
     .icon = "icon_clover",
     .sound = "sfx_clover",
     .stock = &Owned::clovers,
     .reportedAs = "currency_clover",
     .reportedIn = "clover_in",
     .reportedOut = "clover_out"},
    {.type = ItemType::Lives,
     .list = &Items::_lives,
     .sentAs = "life",
     .icon = "icon_heart",
     .sound = "sfx_heart",
     .stock = &Owned::lives,
     .reportedAs = "currency_life",
     .reportedIn = "life_in",
     .reportedOut = "life_out"},
    {.type = ItemType::Chest, .sentAs = "chest", .icon = "icon_chest"},
    {.type = ItemType::UndoPowerUp,
     .list = &Items::_undoPowerUps,
     .sentAs = "powerup",
     .variant = "undo",
     .icon = "icon_undo",
     .stock = &Owned::undoPowerUps,
     .reportedAs = "currency_undo",
     .reportedIn = "undo_in",
     .reportedOut = "undo_out"},
    {.type = ItemType::InfiniteUndoPowerUp,
     .list = &Items::_infiniteUndoPowerUps,
     .sentAs = "infinitePowerups",
     .variant = "undo",
     .icon = "icon_undo",
     .isTime = true,
     .endlessUntil = &Owned::infiniteUndoPuExpireTime,
     .reportedAs = "is_infinite_undo",
     .reportedIn = "infinite_undo_time_in",
     .reportedOut = "infinite_undo_pu_out"},
    {.type = ItemType::ShufflePowerUp,
     .list = &Items::_shufflePowerUps,
     .sentAs = "powerup",
     .variant = "shuffle",
     .icon = "icon_shuffle",
     .stock = &Owned::shufflePowerUps,
     .reportedAs = "currency_shuffle",
     .reportedIn = "shuffle_in",
     .reportedOut = "shuffle_out"},
    {.type = ItemType::InfiniteShufflePowerUp,
     .list = &Items::_infiniteShufflePowerUps,
     .sentAs = "infinitePowerups",
     .variant = "shuffle",
     .icon = "icon_shuffle",
     .isTime = true,
     .endlessUntil = &Owned::infiniteShufflePuExpireTime,
     .reportedAs = "is_infinite_shuffle",
     .reportedIn = "infinite_shuffle_time_in",
     .reportedOut = "infinite_shuffle_pu_out"},
    {.type = ItemType::ThreeOutPowerUp,
     .list = &Items::_threeOutPowerUps,
     .sentAs = "powerup",
     .variant = "threeOut",
     .icon = "icon_three_out",
     .stock = &Owned::threeOutPowerUps,
     .reportedAs = "currency_three_out",
     .reportedIn = "three_out_in",
     .reportedOut = "three_out_out"},
    {.type = ItemType::InfiniteThreeOutPowerUp,
     .list = &Items::_infiniteThreeOutPowerUps,
     .sentAs = "infinitePowerups",
     .variant = "threeOut",
     .icon = "icon_three_out",
     .isTime = true,
     .endlessUntil = &Owned::infiniteThreeOutPuExpireTime,
     .reportedAs = "is_infinite_three_out",
     .reportedIn = "infinite_three_out_time_in",
     .reportedOut = "infinite_three_out_pu_out"},
    {.type = ItemType::JokerPowerUp,
     .list = &Items::_jokerPowerUps,
     .icon = "icon_joker",
     .stock = &Owned::jokerPowerUps,
     .reportedAs = "currency_joker",
     .reportedIn = "joker_in",
     .reportedOut = "joker_out"},
    {.type = ItemType::InfiniteLives,
     .list = &Items::_infiniteLives,
     .sentAs = "infiniteLives",
     .icon = "icon_heart",
     .sound = "sfx_heart",
     .isTime = true,
     .reportedIn = "infinite_lives_time_in"},
    {.type = ItemType::NoAds,
     .list = &Items::_noAds,
     .sentAs = "noAd",
     .icon = "icon_no_ads",
     .isTime = true},
    {.type = ItemType::Crown,
     .list = &Items::_crowns,
     .sentAs = "crown",
     .icon = "icon_crown",
     .stock = &Owned::crowns,
     .reportedAs = "currency_crown",
     .reportedIn = "crowns_in",
     .reportedOut = "crowns_out"},
    {.type = ItemType::PuzzlePiece, .sentAs = "puzzlePiece", .icon = "icon_puzzle"},
    {.type = ItemType::YinYang, .list = &Items::_yinYang, .sentAs = "yingYang", .icon = "yin_yang"}};

template <class Entry>
int64_t Total(const std::vector<Entry>& entries) {
    // The start value fixes the type of the running total; a plain 0 would keep it in an int.
    return std::accumulate(entries.begin(), entries.end(), int64_t{0},
                           [](int64_t total, const Entry& entry) { return total + entry._amount; });
}

}  // namespace

// Chests and puzzle pieces are picked out first because their rows have a null list, which the
// last branch must not follow. For chests this counts the chests themselves, not what is in them.
int64_t ItemKind::AmountIn(const Items& items) const {
    return type == ItemType::Chest         ? Total(items._chests)
           : type == ItemType::PuzzlePiece ? Total(items._puzzlePieces)
                                           : Total(items.*list);
}

std::span<const ItemKind> ItemKinds() { return Kinds; }

// Throws for a type without a row, such as `None` or `PlayButton`. The reference points into the
// constant table, so it stays valid.
const ItemKind& KindOf(ItemType type) {
    const auto found = std::ranges::find(Kinds, type, &ItemKind::type);
    if (found == std::end(Kinds)) throw std::invalid_argument("nobody can own this kind of thing");
    return *found;
}

const ItemKind* KindSentAs(std::string_view type, std::string_view variant) {
    const auto found = std::ranges::find_if(Kinds, [&](const ItemKind& kind) {
        // A row without a variant matches whatever variant is sent. "powerup" needs the right one:
        // with "undo" it finds `UndoPowerUp`, with "joker" nothing. The check for an empty
        // `sentAs` keeps an empty type from matching the joker's row.
        return !kind.sentAs.empty() && kind.sentAs == type &&
               (kind.variant.empty() || kind.variant == variant);
    });
    return found == std::end(Kinds) ? nullptr : found;
}

Items Some(ItemType type, int64_t amount) {
    Items some;
    // The type must have a list, since the pointer is followed unchecked; chests and puzzle pieces
    // can't be made here. `Some(ItemType::Coins, 500)` puts a single entry of 500 into `_coins`.
    some.*KindOf(type).list = {{amount}};
    return some;
}

int64_t TotalOf(const std::vector<Currency>& entries) { return Total(entries); }

}  // namespace vantrel

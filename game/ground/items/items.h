#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/records/type_of.h"

namespace vantrel {

/// The kinds of things that a player can win; the numbers are stored. What sets them apart is in
/// item_kinds.h.
enum class ItemType {
    None = 0,
    Coins = 1,
    Clovers = 2,
    Lives = 3,
    UndoPowerUp = 4,
    ShufflePowerUp = 5,
    ThreeOutPowerUp = 6,
    Chest = 7,
    InfiniteLives = 8,
    Crown = 9,
    JokerPowerUp = 10,
    PuzzlePiece = 11,
    InfiniteUndoPowerUp = 12,
    InfiniteShufflePowerUp = 13,
    InfiniteThreeOutPowerUp = 14,
    YinYang = 15,
    PlayButton = 16,
    NoAds = 17
};
BOOST_DESCRIBE_ENUM(ItemType, None, Coins, Clovers, Lives, UndoPowerUp, ShufflePowerUp, ThreeOutPowerUp,
                    Chest, InfiniteLives, Crown, JokerPowerUp, PuzzlePiece, InfiniteUndoPowerUp,
                    InfiniteShufflePowerUp, InfiniteThreeOutPowerUp, YinYang, PlayButton, NoAds)

/// The most of anything that is given or asked for at once. Without this limit the largest number of all
/// would count as "no end", and nobody gives endless coins but by a slip.
inline constexpr FieldNote AmountNote{.field = "_amount", .most = 1'000'000'000};

struct Currency {
    int64_t _amount = 0;

    static constexpr FieldNote fieldNotes[] = {AmountNote};
};
BOOST_DESCRIBE_STRUCT(Currency, (), (_amount))

struct PuzzlePieceItem {
    int64_t _amount = 0;
    int _id = 0;  ///< 0 for any piece of the current puzzle, -1 for one too many

    static constexpr FieldNote fieldNotes[] = {AmountNote, {.field = "_id", .least = -1}};
};
BOOST_DESCRIBE_STRUCT(PuzzlePieceItem, (), (_amount, _id))

struct ChestItem;

/// A reward or a price, everywhere in the game: a list of amounts for each kind of item. A kind may have
/// several entries, and every one of them counts.
struct Items {
    std::vector<Currency> _coins, _clovers;
    std::vector<Currency> _undoPowerUps, _infiniteUndoPowerUps;  ///< the infinite ones count minutes
    std::vector<Currency> _shufflePowerUps, _infiniteShufflePowerUps;
    std::vector<Currency> _threeOutPowerUps, _infiniteThreeOutPowerUps;
    std::vector<Currency> _jokerPowerUps;
    std::vector<Currency> _lives, _crowns;
    std::vector<ChestItem> _chests;
    std::vector<Currency> _infiniteLives, _noAds;
    std::vector<PuzzlePieceItem> _puzzlePieces;
    std::vector<Currency> _yinYang;

    Items();
    Items(const Items&);
    Items(Items&&) noexcept;
    Items& operator=(const Items&);
    Items& operator=(Items&&) noexcept;
    ~Items();

    /// Whether there is anything in it.
    bool Any() const;
    bool HasChest() const;

    /// Adds the first entry of each kind to the first one, the second to the second one, and so on.
    friend Items operator+(const Items& a, const Items& b);
    /// Multiplies the amounts. Halves go to the even neighbour. Puzzle pieces and time without advertisements
    /// stay as they are.
    friend Items operator*(const Items& items, double factor);
};
BOOST_DESCRIBE_STRUCT(Items, (),
                      (_coins, _clovers, _undoPowerUps, _infiniteUndoPowerUps, _shufflePowerUps,
                       _infiniteShufflePowerUps, _threeOutPowerUps, _infiniteThreeOutPowerUps, _jokerPowerUps,
                       _lives, _crowns, _chests, _infiniteLives, _noAds, _puzzlePieces, _yinYang))

struct ChestItem {
    int64_t _amount = 0;
    std::string _skin;
    Items _items;

    static constexpr FieldNote fieldNotes[] = {AmountNote};
};
BOOST_DESCRIBE_STRUCT(ChestItem, (), (_amount, _skin, _items))

int64_t TotalOf(const std::vector<Currency>& entries);

/// What the player has, as the record keeps it. Times are milliseconds since 1970 unless they say otherwise.
struct UserCurrencyData {
    int64_t coins = 0, clovers = 0, lives = 0;
    int64_t undoPowerUps = 0, infiniteUndoPuExpireTime = 0;
    int64_t shufflePowerUps = 0, infiniteShufflePuExpireTime = 0;
    int64_t threeOutPowerUps = 0, infiniteThreeOutPuExpireTime = 0;
    int64_t jokerPowerUps = 0;
    int64_t lifeRechargeStart = 0;  ///< 100 ns since the year 1; 0 while the lives are full
    int64_t crowns = 0;
    std::vector<PuzzlePieceItem> puzzlePieces;

    /// Support may take back more than there is. The next ones pay for that.
    static constexpr int64_t MostOwed = -1'000'000'000'000'000'000;
    static constexpr FieldNote fieldNotes[] = {{.field = "coins", .least = MostOwed},
                                               {.field = "clovers", .least = MostOwed},
                                               {.field = "undoPowerUps", .least = MostOwed},
                                               {.field = "shufflePowerUps", .least = MostOwed},
                                               {.field = "threeOutPowerUps", .least = MostOwed},
                                               {.field = "jokerPowerUps", .least = MostOwed},
                                               {.field = "crowns", .least = MostOwed}};
};
BOOST_DESCRIBE_STRUCT(UserCurrencyData, (),
                      (coins, clovers, lives, undoPowerUps, infiniteUndoPuExpireTime, shufflePowerUps,
                       infiniteShufflePuExpireTime, threeOutPowerUps, infiniteThreeOutPuExpireTime,
                       jokerPowerUps, lifeRechargeStart, crowns, puzzlePieces))

/// A reward or a price as the server sends it.
struct ItemGameContent {
    int amount = 0;
    std::string type, variant, skin;
    std::vector<ItemGameContent> contents;

    static constexpr FieldNote fieldNotes[] = {{.field = "amount", .most = AmountNote.most}};
};
BOOST_DESCRIBE_STRUCT(ItemGameContent, (), (amount, type, variant, skin, contents))

/// Whether the game knows what the server names, in chests too. All else waits for a game that does: whoever
/// pays or hands over a reward asks here first, or it would count as received.
bool AreAllKnown(const std::vector<ItemGameContent>& entries);
/// Whether it can be sold or given as a present, too: the server names no amounts of 0 alone, as they are
/// here when it has left them out. An empty list can, since a letter may bring only its words.
bool CanBeGiven(const std::vector<ItemGameContent>& entries);

/// Reads a reward or a price as the server sends it. Kinds that the game does not know are left out.
Items FromGameContentItems(const std::vector<ItemGameContent>& entries);
inline Items FromGameContentItem(const ItemGameContent& entry) { return FromGameContentItems({entry}); }
/// What the server gives, or the game's own reward in place of one that can't be given.
Items KnownOr(const std::vector<ItemGameContent>& sent, const Items& own);

}  // namespace vantrel

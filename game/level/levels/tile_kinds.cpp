/*
 * Holds one table with a row for each kind of tile, and answers from it what a kind is and does. A
 * kind's number is its index in the table, so lookups need no search; only the way from an effect
 * back to its kind searches the rows. `MakeTile` fills a new tile from its row and then asks
 * `IsUsuallyFixed`, while `KindsOf` goes the other way and reads from a finished tile all that is
 * special about it. The table is constant, so nothing here depends on an order of calls.
 */
#include "game/level/levels/tile_kinds.h"

#include <algorithm>

#include "game/level/levels/level_data.h"

namespace vantrel {

namespace {

using enum SpecialTileType;
using enum TileTouch;
using enum TileContent;
using Shuffle = TileShuffle;
using Effect = SpecialTileEffect;

// A row names only what differs from the defaults in `TileKind`: without a word about it, a tile
// is offered, goes into the rack, is shuffled when allowed and measures 2 by 2 cells. Levels store
// the numbers of the kinds, so a row can't move without its number, and a new one goes to the end.
constexpr TileKind Kinds[] = {
    {.Type = Undefined, .Name = "Plain", .Shuffle = Shuffle::Always, .HasIcon = true},
    {.Type = Barrier,
     .Name = "Gong",
     .Touch = Answers,
     .Shuffle = Shuffle::Never,
     .MustLieOpen = true,
     .Marks = "B",
     .Column = "HasGong"},
    {.Type = Bomb, .Name = "Mallet", .Shuffle = Shuffle::Never, .MatchesByKind = true, .Marks = "b"},
    {.Type = Lock,
     .Name = "Lock",
     .Touch = Answers,
     .Shuffle = Shuffle::Never,
     .MustLieOpen = true,
     .Marks = "LM",
     .Column = "LockAndKey"},
    {.Type = Key,
     .Name = "Key",
     .Touch = Nothing,
     .Shuffle = Shuffle::Never,
     .CanBeHeld = true,
     .Marks = "km",
     .Column = "LockAndKey"},
    {.Type = PiaP, .Name = "Wrapped", .HasIcon = true, .ShowsNewsWhenTaken = true, .Marks = "p"},
    {.Type = Vortex, .Name = "Vortex", .IsOffered = false, .Touch = Nothing},
    {.Type = Connected, .Name = "Rope", .IsOffered = false, .Touch = Nothing},
    {.Type = Joker,
     .Name = "Joker",
     .Shuffle = Shuffle::Always,
     .ShowsNewsWhenTaken = true,
     .CanBeHeld = true,
     .Marks = "+",
     .Column = "JokerTiles"},
    {.Type = Water,
     .Name = "Water",
     .Shuffle = Shuffle::Always,
     .HasIcon = true,
     .Effect = Effect::Water,
     .Marks = "w",
     .Column = "WaterTiles"},
    {.Type = Switching,
     .Name = "Wandering",
     .Shuffle = Shuffle::Always,
     .HasIcon = true,
     .Marks = "s",
     .Column = "SwitchingTiles"},
    {.Type = Time, .Name = "Clock", .MatchesByKind = true, .CanBeHeld = true, .Marks = "T"},
    {.Type = Reward, .Name = "Reward", .CanBeHeld = true, .Marks = "$&!"},
    {.Type = Glass, .Name = "Glass", .Touch = Opens},
    {.Type = Hammer,
     .Name = "Hammer",
     .MatchesByKind = true,
     .CanBeHeld = true,
     .Marks = "h",
     .Column = "HammerAndStoneTiles"},
    {.Type = Stone, .Name = "Stone", .IsOffered = false, .Touch = Nothing, .Column = "HammerAndStoneTiles"},
    {.Type = Flipped, .Name = "Face down", .Touch = Opens, .HasIcon = true, .Marks = "?"},
    {.Type = Curtains,
     .Name = "Curtain",
     .Touch = Answers,
     .MustLieOpen = true,
     .Size = {2, 4},
     .Marks = "V",
     .Column = "CurtainTiles"},
    {.Type = Chain,
     .Name = "Bamboo",
     .Shuffle = Shuffle::Never,
     .HasIcon = true,
     .Effect = Effect::Chain,
     .Marks = "cC",
     .Column = "BambooTiles"},
    {.Type = Jumping,
     .Name = "Frog",
     .Shuffle = Shuffle::Never,
     .HasIcon = true,
     .Marks = "jJ",
     .Column = "JumpingTiles"},
    {.Type = GoodyBag,
     .Name = "Goody bag",
     .Touch = Opens,
     .Content = Inside,
     .Marks = "G",
     .Number = "bag",
     .UsualNumber = 3,
     .Column = "GoodyBagTiles"},
    {.Type = Gift,
     .Name = "Gift",
     .Touch = Explains,
     .Marks = "g",
     .Number = "gift",
     .UsualNumber = 10,
     .Column = "GiftTiles"},
    {.Type = Conveyor,
     .Name = "Belt",
     .Touch = Nothing,
     .Shuffle = Shuffle::Never,
     .MustLieOpen = true,
     .Content = OnShow,
     .Size = {6, 2},
     .Marks = "><^v",
     .Number = "belt",
     .UsualNumber = 3,
     .Column = "ConveyorTiles"},
    {.Type = Puzzle, .Name = "Puzzle piece", .Touch = Explains, .Shuffle = Shuffle::Never},
    {.Type = MultipleKeys, .Name = "Key ring", .IsOffered = false, .Touch = Nothing},
    {.Type = Big, .Name = "Big", .Touch = Nothing, .Size = BigTileSize, .Marks = "O"},
    {.Type = TickingBomb,
     .Name = "Bomb",
     .Shuffle = Shuffle::Always,
     .HasIcon = true,
     .Effect = Effect::TickingBomb,
     .Marks = "t",
     .Number = "fuse",
     .UsualNumber = 10,
     .Column = "TickingBomb"},
    {.Type = Yin, .Name = "Yin"},
    {.Type = Yang, .Name = "Yang"},
    {.Type = Escalator,
     .Name = "Lift",
     .Touch = Nothing,
     .Shuffle = Shuffle::Never,
     .MustLieOpen = true,
     .Content = OnShow,
     .Size = {2, 4},
     .Marks = "E",
     .Number = "lift",
     .UsualNumber = 4,
     .Column = "Escalator"},
    {.Type = Fire,
     .Name = "Fire",
     .Shuffle = Shuffle::Never,
     .MatchesByKind = true,
     .Marks = "f",
     .Column = "FireAndIce"},
    {.Type = Frozen,
     .Name = "Ice",
     .Shuffle = Shuffle::Never,
     .HasIcon = true,
     .Effect = Effect::Frozen,
     .Marks = "*",
     .Column = "FireAndIce"},
    {.Type = TickerBlock,
     .Name = "Night",
     .Touch = Nothing,
     .Shuffle = Shuffle::Never,
     .MustLieOpen = true,
     .Marks = "n",
     .Column = "TickerBlock"},
    {.Type = TickerBlockClock,
     .Name = "Lantern",
     .Touch = Nothing,
     .Shuffle = Shuffle::Never,
     .MustLieOpen = true,
     .Marks = "N",
     .Number = "lantern",
     .UsualNumber = 5,
     .Column = "TickerBlock"},
    {.Type = MagicBox,
     .Name = "Magic box",
     .Touch = Nothing,
     .Shuffle = Shuffle::Never,
     .Content = Inside,
     .Marks = "X",
     .Number = "box",
     .UsualNumber = 3,
     .Column = "MagicBox"}};

// Counts the rows from the start that stand at the index of their own number, and stops at the
// first that doesn't. With Lock and Key swapped it would give 3, as row 3 would hold number 4.
constexpr size_t CountInOrder() {
    size_t count = 0;
    while (count < std::size(Kinds) && Kinds[count].Type == static_cast<SpecialTileType>(count)) ++count;
    return count;
}
// Stops the build when a described kind has no row, or when a row is out of place. `KindOf` relies
// on this, since it takes the row by index without a look at its `Type`.
static_assert(CountInOrder() ==
                  boost::mp11::mp_size<boost::describe::describe_enumerators<SpecialTileType>>(),
              "Each kind has its row, in the order of their numbers.");

}  // namespace

std::span<const TileKind> TileKinds() { return Kinds; }

// The reference points into the constant table, so it stays valid as long as the program runs.
const TileKind& KindOf(SpecialTileType type) {
    // The cast also takes care of negative numbers: -1 becomes a huge value and fails the same
    // check as 35, one past the last row. Both give row 0, the plain tile.
    const auto number = static_cast<size_t>(type);
    return Kinds[number < std::size(Kinds) ? number : 0];
}

SpecialTileEffect ToSpecialTileEffect(SpecialTileType type) { return KindOf(type).Effect; }

// Takes the first row with this effect, so no two rows may name the same one, or the later would
// never be found. `Undefined` finds the plain tile, whose row stands first and names no effect.
SpecialTileType ToSpecialTileType(SpecialTileEffect effect) {
    const auto found = std::ranges::find(Kinds, effect, &TileKind::Effect);
    return found == std::end(Kinds) ? Undefined : found->Type;  // files may hold any number
}

// A plain tile with nothing on it gives an empty list, not `Undefined`. A key of variation 1 under
// a chain gives Chain, Key, MultipleKeys.
std::vector<SpecialTileType> KindsOf(const TileData& tile) {
    std::vector<SpecialTileType> kinds;
    // Chain and ice come before the tile's own kind, fuse and water after it: the order of the
    // result has a meaning, so these two loops can't be merged.
    for (const Effect effect : {Effect::Chain, Effect::Frozen})
        if (tile.HasSpecialTileEffect(effect)) kinds.push_back(ToSpecialTileType(effect));
    if (!tile.Connections.empty()) kinds.push_back(Connected);
    if (tile.SpecialTileType != Undefined) kinds.push_back(tile.SpecialTileType);
    for (const Effect effect : {Effect::TickingBomb, Effect::Water})
        if (tile.HasSpecialTileEffect(effect)) kinds.push_back(ToSpecialTileType(effect));
    // Size alone makes a tile big. `MakeTile` leaves its type at `Undefined`, so the check of the
    // type above doesn't report it.
    if (tile.IsBigTile()) kinds.push_back(Big);
    // Authors begin with the first colour, so there are others.
    if (tile.SpecialTileType == Key && tile.SpecialTileVariation > 0) kinds.push_back(MultipleKeys);
    return kinds;
}

TileData MakeTile(SpecialTileType type) {
    const TileKind& kind = KindOf(type);
    TileData tile;
    // A big tile is a plain one of another size. Its size still comes from the row of `Big`, which
    // was looked up before the type is dropped here.
    tile.SpecialTileType = type == Big ? Undefined : type;
    tile.TileSize = kind.Size;
    // The usual number means two things. For a kind that holds others it is how many tiles are
    // inside, so a bag begins with one entry for 3 plain tiles and a lift with one for 4.
    if (kind.Content != None) {
        tile.GoodyBagTiles = {{Undefined, kind.UsualNumber, 0}};
    } else {
        // For all other kinds the number is the variation: 10 for a gift, 5 for a lantern. Rows
        // without a number give 0, which for a key is the first colour.
        tile.SpecialTileVariation = kind.UsualNumber;
    }
    if (type == Curtains) tile.UniqueIcons = 2;
    if (type == Reward) tile.IconIndex = 1;
    // Has to come after the type and the size are set, because the answer is read from them. A
    // joker comes out free to move, a big tile fixed.
    tile.IsFixed = IsUsuallyFixed(tile);
    return tile;
}

bool IsUsuallyFixed(const TileData& tile) {
    // A size that was never set counts as the usual one, so such a tile isn't held for its size.
    const bool hasUsualSize = tile.TileSize == Vec2i{} || tile.TileSize == TileSize;
    // `WhenAllowed` counts as fixed too, since that kind moves only once its author lets it go. So
    // a wrapped tile stays, while a wandering one of usual size with no lock effect on it moves.
    return !hasUsualSize || tile.HasLockedEffect() ||
           KindOf(tile.SpecialTileType).Shuffle != TileShuffle::Always;
}

}  // namespace vantrel

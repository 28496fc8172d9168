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

constexpr TileKind Kinds[] = {
    {.Type = Undefined, .Name = "Plain", .Shuffle = Shuffle::Always, .HasIcon = true},
    {.Type = Barrier,
     .Name = "Gong",
     .Touch = Answers,
     .Shuffle = Shuffle::Never,
     .MustLieOpen = true,
     .Marks = "B",
     .Column = "HasGong",
     .Title = "Gongs",
     .Description = "Match three mallets, and one stroke shatters all gongs.",
     .Hint = "Match three mallets to shatter it."},
    {.Type = Bomb, .Name = "Mallet", .Shuffle = Shuffle::Never, .MatchesByKind = true, .Marks = "b"},
    {.Type = Lock,
     .Name = "Lock",
     .Touch = Answers,
     .Shuffle = Shuffle::Never,
     .MustLieOpen = true,
     .Marks = "LM",
     .Column = "LockAndKey",
     .Title = "Locks and keys",
     .Description = "Uncover a key, and it opens the lock of its colour.",
     .Hint = "Find the key of this colour."},
    {.Type = Key,
     .Name = "Key",
     .Touch = Nothing,
     .Shuffle = Shuffle::Never,
     .CanBeHeld = true,
     .Marks = "km",
     .Column = "LockAndKey"},
    {.Type = PiaP,
     .Name = "Wrapped",
     .HasIcon = true,
     .Marks = "p",
     .Title = "Wrapped tiles",
     .Description = "Take one to see what is inside."},
    {.Type = Vortex, .Name = "Vortex", .IsOffered = false, .Touch = Nothing},
    {.Type = Connected,
     .Name = "Rope",
     .IsOffered = false,
     .Touch = Nothing,
     .Title = "Roped tiles",
     .Description = "Take one, and it pulls the others along.",
     .Hint = "All tiles on this rope must lie open."},
    {.Type = Joker,
     .Name = "Joker",
     .Shuffle = Shuffle::Always,
     .CanBeHeld = true,
     .Marks = "+",
     .Column = "JokerTiles",
     .Title = "Jokers",
     .Description = "A joker becomes whatever waits in your rack."},
    {.Type = Water,
     .Name = "Water",
     .Shuffle = Shuffle::Always,
     .HasIcon = true,
     .Effect = Effect::Water,
     .Marks = "w",
     .Column = "WaterTiles",
     .Title = "Water tiles",
     .Description = "Take them before their water has dried."},
    {.Type = Switching,
     .Name = "Wandering",
     .Shuffle = Shuffle::Always,
     .HasIcon = true,
     .Marks = "s",
     .Column = "SwitchingTiles",
     .Title = "Wandering icons",
     .Description = "With every move, these icons wander on to the next tile."},
    {.Type = Time,
     .Name = "Clock",
     .MatchesByKind = true,
     .CanBeHeld = true,
     .Marks = "T",
     .Title = "Clock tiles",
     .Description = "Match three of them to win time."},
    {.Type = Reward, .Name = "Reward", .CanBeHeld = true, .Marks = "$&!"},
    {.Type = Glass, .Name = "Glass", .Touch = Answers},
    {.Type = Hammer,
     .Name = "Hammer",
     .MatchesByKind = true,
     .CanBeHeld = true,
     .Marks = "h",
     .Column = "HammerAndStoneTiles",
     .Title = "Stones and hammers",
     .Description = "A stone blocks a place in your rack. Match three hammers to smash it."},
    {.Type = Stone,
     .Name = "Stone",
     .IsOffered = false,
     .Touch = Nothing,
     .Column = "HammerAndStoneTiles",
     .Hint = "Match three hammers to smash it."},
    {.Type = Flipped,
     .Name = "Face down",
     .Touch = Answers,
     .HasIcon = true,
     .Marks = "?",
     .Title = "Face-down tiles",
     .Description = "They turn over when nothing lies on them."},
    {.Type = Curtains,
     .Name = "Curtain",
     .Touch = Answers,
     .MustLieOpen = true,
     .Size = {2, 4},
     .Marks = "V",
     .Column = "CurtainTiles",
     .Title = "Curtains",
     .Description = "Match what a curtain shows, and it rolls up.",
     .Hint = "Match three of these to roll it up."},
    {.Type = Chain,
     .Name = "Bamboo",
     .Shuffle = Shuffle::Never,
     .HasIcon = true,
     .Effect = Effect::Chain,
     .Marks = "cC",
     .Column = "BambooTiles",
     .Title = "Bamboo",
     .Description = "Take tiles beside it to break the bamboo.",
     .Hint = "Take tiles beside it to break the bamboo."},
    {.Type = Jumping,
     .Name = "Frog",
     .Shuffle = Shuffle::Never,
     .HasIcon = true,
     .Marks = "jJ",
     .Column = "JumpingTiles",
     .Title = "Frog tiles",
     .Description = "Frogs sleep and wake in turns. Take their tiles while they look at you."},
    {.Type = GoodyBag,
     .Name = "Goody bag",
     .Touch = Answers,
     .Content = Inside,
     .Marks = "G",
     .Number = "bag",
     .UsualNumber = 3,
     .Column = "GoodyBagTiles",
     .Title = "Goody bags",
     .Description = "Open a bag, and its tiles fly out."},
    {.Type = Gift,
     .Name = "Gift",
     .Touch = Explains,
     .Marks = "g",
     .Number = "gift",
     .UsualNumber = 10,
     .Column = "GiftTiles",
     .Title = "Gifts",
     .Description = "Uncover the gift before its moves run out, and it is yours.",
     .Hint = "Uncover it before its moves run out."},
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
     .Column = "ConveyorTiles",
     .Title = "Belts",
     .Description = "Take a tile, and the belt brings the next one."},
    {.Type = Puzzle,
     .Name = "Puzzle piece",
     .Touch = Explains,
     .Shuffle = Shuffle::Never,
     .Title = "Puzzle pieces",
     .Description = "Uncover the piece and win the level, and it belongs to your picture.",
     .Hint = "Uncover it to collect it."},
    {.Type = MultipleKeys,
     .Name = "Key ring",
     .IsOffered = false,
     .Touch = Nothing,
     .Title = "Keys of two colours",
     .Description = "Each key opens only the locks of its own colour."},
    {.Type = Big,
     .Name = "Big",
     .Touch = Nothing,
     .Size = BigTileSize,
     .Marks = "O",
     .Title = "Big tiles",
     .Description = "A big tile hides more, and matches the small ones with its icon."},
    {.Type = TickingBomb,
     .Name = "Bomb",
     .Shuffle = Shuffle::Always,
     .HasIcon = true,
     .Effect = Effect::TickingBomb,
     .Marks = "t",
     .Number = "fuse",
     .UsualNumber = 10,
     .Column = "TickingBomb",
     .Title = "Bombs",
     .Description = "Each move counts down. Take them before they reach zero."},
    {.Type = Yin,
     .Name = "Yin",
     .Title = "Yin and yang",
     .Description = "A dark half and a light one make a symbol. Two are enough, and the symbol is yours."},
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
     .Column = "Escalator",
     .Title = "Tile lifts",
     .Description = "With every move, the lift offers another tile."},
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
     .Column = "FireAndIce",
     .Title = "Frozen tiles",
     .Description = "Match three fires, and the dragon melts all ice.",
     .Hint = "Match three fires to melt the ice."},
    {.Type = TickerBlock,
     .Name = "Night",
     .Touch = Nothing,
     .MustLieOpen = true,
     .Marks = "n",
     .Column = "TickerBlock",
     .Title = "Night tiles",
     .Description = "Each move sends a firefly to the lantern. When it has enough of them, the night goes."},
    {.Type = TickerBlockClock,
     .Name = "Lantern",
     .Touch = Nothing,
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
     .Column = "MagicBox",
     .Title = "Magic boxes",
     .Description = "A box deals one tile after another. Take the one below it, and the next one comes."}};

constexpr size_t CountInOrder() {
    size_t count = 0;
    while (count < std::size(Kinds) && Kinds[count].Type == static_cast<SpecialTileType>(count)) ++count;
    return count;
}
static_assert(CountInOrder() ==
                  boost::mp11::mp_size<boost::describe::describe_enumerators<SpecialTileType>>(),
              "Each kind has its row, in the order of their numbers.");

}  // namespace

std::span<const TileKind> TileKinds() { return Kinds; }

const TileKind& KindOf(SpecialTileType type) {
    const auto number = static_cast<size_t>(type);
    return Kinds[number < std::size(Kinds) ? number : 0];
}

SpecialTileEffect ToSpecialTileEffect(SpecialTileType type) { return KindOf(type).Effect; }

SpecialTileType ToSpecialTileType(SpecialTileEffect effect) {
    const auto found = std::find_if(std::begin(Kinds), std::end(Kinds),
                                    [effect](const TileKind& kind) { return kind.Effect == effect; });
    return found == std::end(Kinds) ? Undefined : found->Type;  // files may hold any number
}

std::vector<SpecialTileType> KindsOf(const TileData& tile) {
    std::vector<SpecialTileType> kinds;
    for (const Effect effect : {Effect::Chain, Effect::Frozen})
        if (tile.HasEffect(effect)) kinds.push_back(ToSpecialTileType(effect));
    if (!tile.Connections.empty()) kinds.push_back(Connected);
    if (tile.SpecialTileType != Undefined) kinds.push_back(tile.SpecialTileType);
    for (const Effect effect : {Effect::TickingBomb, Effect::Water})
        if (tile.HasEffect(effect)) kinds.push_back(ToSpecialTileType(effect));
    if (tile.IsBigTile()) kinds.push_back(Big);
    // Authors begin with the first colour, so there are others.
    if (tile.SpecialTileType == Key && tile.SpecialTileVariation > 0) kinds.push_back(MultipleKeys);
    return kinds;
}

TileData MakeTile(SpecialTileType type) {
    const TileKind& kind = KindOf(type);
    TileData tile;
    tile.SpecialTileType = type == Big ? Undefined : type;
    tile.TileSize = kind.Size;
    if (kind.Content != None) {
        tile.GoodyBagTiles = {{Undefined, kind.UsualNumber, 0}};
    } else {
        tile.SpecialTileVariation = kind.UsualNumber;
    }
    if (type == Curtains) tile.UniqueIcons = 2;
    if (type == Reward) tile.IconIndex = 1;
    tile.IsFixed = IsUsuallyFixed(tile);
    return tile;
}

bool IsUsuallyFixed(const TileData& tile) {
    const bool hasUsualSize = tile.TileSize == Vec2i{} || tile.TileSize == TileSize;
    return !hasUsualSize || tile.IsHeld() || KindOf(tile.SpecialTileType).Shuffle != TileShuffle::Always;
}

}  // namespace vantrel

#pragma once

#include <span>
#include <vector>

#include "engine/base/math.h"
#include "engine/records/type_of.h"

namespace vantrel {

struct TileData;

// Special tiles begin here. To add one:
// 1. Give it the next number in `SpecialTileType`, and its row in tile_kinds.cpp: the editor, drawings of
//    levels, the deal, the rack, touches and the power-ups go by that.
// 2. Draw it: content/views/level/special/NAMETileView.json.
// 3. What it does is a `TileFamily` of its own. game/level/special/tile_families.cpp brings it into play.
// 4. Say what players are told of it: content/config/FTUEConfig.json, and content/texts.
// 5. Tell those who play in mind: tools/player/board_player.cpp acts as it does, for tests and tools,
//    and levels/reach.cpp knows what has to happen before it leaves, if that is more than a touch.

/// What a tile is. Levels are stored with these numbers.
enum class SpecialTileType {
    Undefined = 0,  ///< a plain tile
    Barrier = 1,    ///< a gong
    Bomb = 2,       ///< a mallet for it; what goes off is a `TickingBomb`
    Lock = 3,
    Key = 4,
    PiaP = 5,
    Vortex = 6,
    Connected = 7,
    Joker = 8,
    Water = 9,
    Switching = 10,
    Time = 11,
    Reward = 12,
    Glass = 13,
    Hammer = 14,
    Stone = 15,
    Flipped = 16,
    Curtains = 17,
    Chain = 18,
    Jumping = 19,
    GoodyBag = 20,
    Gift = 21,
    Conveyor = 22,
    Puzzle = 23,
    MultipleKeys = 24,
    Big = 25,
    TickingBomb = 26,
    Yin = 27,
    Yang = 28,
    Escalator = 29,
    Fire = 30,
    Frozen = 31,
    TickerBlock = 32,
    TickerBlockClock = 33,
    MagicBox = 34
};
BOOST_DESCRIBE_ENUM(SpecialTileType, Undefined, Barrier, Bomb, Lock, Key, PiaP, Vortex, Connected, Joker,
                    Water, Switching, Time, Reward, Glass, Hammer, Stone, Flipped, Curtains, Chain, Jumping,
                    GoodyBag, Gift, Conveyor, Puzzle, MultipleKeys, Big, TickingBomb, Yin, Yang, Escalator,
                    Fire, Frozen, TickerBlock, TickerBlockClock, MagicBox)

/// What can lie on a tile. Older files have these as kinds.
enum class SpecialTileEffect { Undefined = 0, Water = 1, Chain = 2, TickingBomb = 3, Frozen = 4 };
BOOST_DESCRIBE_ENUM(SpecialTileEffect, Undefined, Water, Chain, TickingBomb, Frozen)

constexpr Vec2i TileSize{2, 2}, BigTileSize{4, 4};  ///< in cells of the grid

/// What a touch does with a tile that lies open and that nothing holds.
enum class TileTouch {
    Nothing,   ///< it leaves by other means
    Explains,  ///< it says what it is, even when something lies on it
    Answers,   ///< it stays out of the rack, and says what it waits for
    Opens,     ///< it stays out of the rack as well, but the player gets on: it turns over, or lets tiles out
    Takes      ///< into the rack
};

/// Whether a tile changes places with others when the board is shuffled.
enum class TileShuffle {
    Never,
    WhenAllowed,  ///< its author can let it go
    Always        ///< its author can hold it
};

/// How a tile holds others.
enum class TileContent {
    None,
    Inside,  ///< out of sight, until it lets them out
    OnShow   ///< they are tiles of the board that it carries
};

/// All that the rules and the tools have to know of a kind of tile before it does anything by itself.
struct TileKind {
    SpecialTileType Type{};
    const char* Name = "";  ///< the one word for it, in the editor and wherever we speak of it
    /// Whether it can be a part of a level. Otherwise it is a number that files may hold, or something that
    /// other tiles bring along.
    bool IsOffered = true;

    TileTouch Touch = TileTouch::Takes;
    TileShuffle Shuffle = TileShuffle::WhenAllowed;
    /// Whether it gets an icon like a plain tile, comes in piles like one, and is one from the rack on.
    bool HasIcon = false;
    bool MatchesByKind = false;  ///< three of it are alike, whatever they show
    /// Whoever takes it sees what nobody knew before, so it can't be taken back.
    bool ShowsNewsWhenTaken = false;
    bool CanBeHeld = false;      ///< ice and chains may lie on it; with an icon, everything may
    bool MustLieOpen = false;    ///< nothing may land on it
    SpecialTileEffect Effect{};  ///< that it became
    TileContent Content{};
    Vec2i Size = TileSize;

    /// The marks in drawings of levels, one for each variation.
    const char* Marks = "";
    /// The name of a number that all of its kind share in a drawing: the tiles that it holds, else the moves
    /// that it waits. And what the editor begins with.
    const char* Number = "";
    int UsualNumber = 0;
    /// The field of the level table that counts it.
    const char* Column = "";

    /// Whether a bag, a box, a belt or a lift can hold it.
    bool FitsInside() const { return IsOffered && Content == TileContent::None && Size == TileSize; }
    bool CanBeStacked() const { return HasIcon && Effect == SpecialTileEffect::Undefined; }
    bool CanCarry(SpecialTileEffect effect) const {
        const bool holds = effect == SpecialTileEffect::Chain || effect == SpecialTileEffect::Frozen;
        return CanBeStacked() || (CanBeHeld && holds);
    }
};

/// All rows, by their numbers.
std::span<const TileKind> TileKinds();
/// The row of a kind; that of a plain tile for a number that no kind has.
const TileKind& KindOf(SpecialTileType type);
SpecialTileEffect ToSpecialTileEffect(SpecialTileType type);
SpecialTileType ToSpecialTileType(SpecialTileEffect effect);

/// All that is special about a tile. What a touch meets first stands in front.
std::vector<SpecialTileType> KindsOf(const TileData& tile);

/// A new tile of a kind, as authors get it.
TileData MakeTile(SpecialTileType type);
/// Whether it stays when the board is shuffled, unless its author or its fate changes that.
bool IsUsuallyFixed(const TileData& tile);

}  // namespace vantrel

#pragma once

#include <memory>
#include <vector>

#include "game/level/levels/level_data.h"

namespace vantrel {

class Random;

/// Which icon a tile shows: 1 to 150, 0 for none. A reward tile has the number of its reward.
using TileType = int;

enum class RewardTileType { Undefined = 0, Coin = 1, Flower = 2, Heart = 3 };

enum class TileItemState {
    Undefined = 0,
    Unavailable = 1,     ///< covered
    Exposed = 2,         ///< can be taken
    MovingBoard = 3,     ///< on its way to the board
    MovingMatching = 4,  ///< on its way to the rack
    Matching = 5,        ///< at rest in the rack
    ThreeMatched = 6,    ///< one of three alike, about to burst
    Destroying = 7       ///< burst
};
BOOST_DESCRIBE_ENUM(TileItemState, Undefined, Unavailable, Exposed, MovingBoard, MovingMatching, Matching,
                    ThreeMatched, Destroying)

/// All that lasts about a tile in play. A board that was left comes back by it, so each family of special
/// tiles keeps here what it has to know again.
struct PlayedTile : TileData {
    vantrel::TileType TileType = 0;
    int StackLayer = 0;  ///< its place in a pile, 0 at the bottom
    int WaterSteps = 4;  ///< moves until the water on it has dried
    bool IsConveyorTile = false, IsEscalatorTile = false;
    /// The tiles that a belt or an escalator carries, by number: the first is the one that leads the belt, or
    /// the one that is lowest in the escalator.
    std::vector<int> CarriedTiles;

    bool operator==(const PlayedTile&) const = default;
};
BOOST_DESCRIBE_STRUCT(PlayedTile, (TileData),
                      (TileType, StackLayer, WaterSteps, IsConveyorTile, IsEscalatorTile, CarriedTiles))

struct GameplayTileData;
using TilePtr = std::shared_ptr<GameplayTileData>;

/// One tile of a level that is being played: on its board, in the rack, or between the two.
struct GameplayTileData : PlayedTile {
    GameplayTileData(int id, const TileData& tileData, int stackLayer);

    TileItemState State = TileItemState::Undefined;
    bool IsTurning = false;                  ///< a joker that is just showing what it has become
    std::vector<TilePtr> GoodyBagTileDatas;  ///< what a bag or a box holds

    /// The layer that counts: in a pile each tile lies on the one before.
    int64_t EffectiveLayer() const { return int64_t{Layer} + (Stacked ? StackLayer : 0); }
    bool IsMember() const { return IsConveyorTile || IsEscalatorTile; }
    /// Whether nothing lies on it, and nothing holds it.
    bool IsOpen() const { return State == TileItemState::Exposed && !HasLockedEffect(); }
    bool IsPlain() const { return SpecialTileType == vantrel::SpecialTileType::Undefined; }
    /// Whether it is half of a symbol.
    bool IsYinYangTile() const {
        return SpecialTileType == vantrel::SpecialTileType::Yin ||
               SpecialTileType == vantrel::SpecialTileType::Yang;
    }
    /// Whether a touch takes it into the rack as soon as it lies open and nothing holds it. Frogs have to be
    /// awake.
    bool IsForRack() const {
        return KindOf(SpecialTileType).Touch == TileTouch::Takes &&
               (SpecialTileType != vantrel::SpecialTileType::Jumping || Revealed);
    }
    /// Makes it a tile like others.
    void MakeDefault() {
        SpecialTileType = vantrel::SpecialTileType::Undefined;
        IsFixed = IsUsuallyFixed(*this);
    }
};

/// The place where a box puts its tiles, one after another.
TileData MouthOf(const TileData& box);

/// Counts the tiles of a kind, or with what it has become on a tile. Bags and boxes count with what they
/// hold.
int CountTiles(const std::vector<TilePtr>& tiles, SpecialTileType kind);

/// The place of a tile on its belt; those that are not on it yet stand in line behind it.
Vec2i PlaceOnConveyor(const TileData& conveyor, int index);

struct GameplayBoard {
    GameplayBoard(const SingleBoard& board, Random& random);

    std::vector<TilePtr> TilesList;
    int UniqueTiles, GoldenTilesCount, SwitchingTilesCount, SecondsToAdd;

    int GetSpecialTilesCount(SpecialTileType type) const { return CountTiles(TilesList, type); }
};

/// A level made ready for play. It is built anew for each try, so nothing that happens in play reaches the
/// file.
struct GameplayLevel {
    GameplayLevel(const LevelData& level, Random& random);

    int Time;
    bool IsHardLevel, IsCoinRush;
    std::vector<GameplayBoard> BoardsList;
};

}  // namespace vantrel

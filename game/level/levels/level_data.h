#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/level/levels/tile_kinds.h"

namespace vantrel {

class Result;

// A level as its file says it: a few boards that are played one after the other, each a heap of tiles.
// Numbers of the enumerations are stored.

enum class GameType {
    Default = 0,
    DailyChallenge = 1,
    TapIntoItChallenge = 2,
    ZenZone = 3,
    SamuraiBlitz = 4,
    CoinRush = 5
};
BOOST_DESCRIBE_ENUM(GameType, Default, DailyChallenge, TapIntoItChallenge, ZenZone, SamuraiBlitz, CoinRush)

enum class StackDirection { Up = 0, Down = 1, Left = 2, Right = 3 };
BOOST_DESCRIBE_ENUM(StackDirection, Up, Down, Left, Right)
enum class ConveyorOrientation { Horizontal = 0, Vertical = 1 };
BOOST_DESCRIBE_ENUM(ConveyorOrientation, Horizontal, Vertical)
enum class ConveyorMoveDirection { Right = 0, Left = 1, Up = 2, Down = 3 };
BOOST_DESCRIBE_ENUM(ConveyorMoveDirection, Right, Left, Up, Down)

struct GoodyBagTiles {
    vantrel::SpecialTileType SpecialTileType{};
    int TilesCount = 0, SpecialTileVariation = 0;

    bool operator==(const GoodyBagTiles&) const = default;
};
BOOST_DESCRIBE_STRUCT(GoodyBagTiles, (), (SpecialTileType, TilesCount, SpecialTileVariation))

/// One tile, or a pile of them at one place.
struct TileData {
    int Id = 0;
    Vec2i Position;  ///< its cell with the smallest coordinates
    int Layer = 0;
    bool Stacked = false;
    int StackSize = 0;
    bool IsFixed = false;  ///< stays when the board is shuffled
    bool FlipOnExpose = false, Revealed = false;
    vantrel::StackDirection StackDirection{};
    vantrel::SpecialTileType SpecialTileType{};
    int SpecialTileVariation = 0;  ///< a key's colour, a chain's strength
    int TickingBombTaps = 0, BambooLockLevel = 0;
    int IconIndex = 0;  ///< tiles with the same number above 0 get the same icon
    int UniqueIcons = 0;
    Vec2i TileSize;  ///< (0, 0) is the usual size
    std::vector<int> CurtainIconIndices, Connections;
    std::vector<vantrel::GoodyBagTiles> GoodyBagTiles;
    std::vector<SpecialTileEffect> SpecialEffects;
    vantrel::ConveyorOrientation ConveyorOrientation{};
    vantrel::ConveyorMoveDirection ConveyorMoveDirection{};

    static constexpr FieldNote fieldNotes[] = {
        {"Id", AnyNumber}, {"Layer", AnyNumber}, {"BambooLockLevel", AnyNumber}, {"Connections", AnyNumber}};

    bool IsBigTile() const { return TileSize == BigTileSize; }
    bool HasSpecialTileEffect(SpecialTileEffect effect) const;
    bool RemoveSpecialTileEffect(SpecialTileEffect effect);
    /// Whether ice or a chain holds it: it can't be taken, and nothing else about it happens.
    bool HasLockedEffect() const {
        return HasSpecialTileEffect(SpecialTileEffect::Chain) ||
               HasSpecialTileEffect(SpecialTileEffect::Frozen);
    }
    bool operator==(const TileData&) const = default;
};
BOOST_DESCRIBE_STRUCT(TileData, (),
                      (Id, Position, Layer, Stacked, StackSize, IsFixed, FlipOnExpose, Revealed,
                       StackDirection, SpecialTileType, SpecialTileVariation, TickingBombTaps,
                       BambooLockLevel, IconIndex, UniqueIcons, TileSize, CurtainIconIndices, Connections,
                       GoodyBagTiles, SpecialEffects, ConveyorOrientation, ConveyorMoveDirection))

struct SingleBoard {
    std::vector<TileData> TilesList;  ///< from the bottom to the top
    int UniqueTiles = 0;              ///< how many icons are dealt, besides those that the tiles name
    int MinUniqueTriplesRange = 0, MaxUniqueTriplesRange = 0, OneTileDistance = 0;
    int GoldenTilesCount = 0, SwitchingTilesCount = 0, SecondsToAdd = 0;
};
BOOST_DESCRIBE_STRUCT(SingleBoard, (),
                      (TilesList, UniqueTiles, MinUniqueTriplesRange, MaxUniqueTriplesRange, OneTileDistance,
                       GoldenTilesCount, SwitchingTilesCount, SecondsToAdd))

constexpr int MostTilesOfBoard = 500;  ///< on a board, with all that lie in piles and containers

struct LevelData {
    bool IsHardLevel = false, IsCoinRush = false;
    int Time = 0;
    std::vector<SingleBoard> BoardsList;

    /// Lets a board change places with the one before it, or after it. False when there is none.
    bool MoveBoardLeft(size_t index);
    bool MoveBoardRight(size_t index);

    /// Whether it is as small as any real level, so that play can lay out all of its tiles.
    bool IsWithinReason() const;
    /// Checks the rules for drawing levels: gives all that the first faulty board breaks, in words for its
    /// author.
    Result Validate() const;
};
BOOST_DESCRIBE_STRUCT(LevelData, (), (IsHardLevel, IsCoinRush, Time, BoardsList))

/// The name of a level's file: "lvl_7" for the level "7" of the main road.
std::string GetLevelName(const std::string& level, GameType gameType);
/// The name of a daily challenge's level. There are some for beginners, counted from 1: "ndc_lvl_1".
std::string GetDCLevelName(const std::string& level, bool isNewbie);

/// Reads a level as far as its author has come. False, with an error, for one that is broken or larger than
/// any real one.
bool ReadLevelData(std::string_view text, LevelData& level, std::string* error);
/// Reads a level that is to be played. It can come from a server: one that is broken, or has nothing to take
/// on one of its boards, is refused with a line in the log.
bool TryParseLevelData(std::string_view text, LevelData& level);

}  // namespace vantrel

#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "game/level/levels/gameplay_level.h"

namespace vantrel {

class TileBoard;

/// Everything that a deal depends on besides the level. By the same one, a board gets the same icons again.
struct Deal {
    int64_t number = 0;  ///< the random seed; 0 for none
    int64_t level = 0;   ///< the hash of what its author has drawn
    int garden = 1;      ///< the player's newest one
    int icons = 0;       ///< how many there are: their numbers mean others when an event brings its own
    int wantedTile = 0;  ///< the icon that an event collects
    bool water = false;  ///< somebody collects it
    int64_t tiles = 0;   ///< the hash of the icons that came of all this

    static constexpr FieldNote fieldNotes[] = {
        {"number", AnyNumber}, {"level", AnyNumber}, {"tiles", AnyNumber}};

    bool operator==(const Deal&) const = default;
};
BOOST_DESCRIBE_STRUCT(Deal, (), (number, level, garden, icons, wantedTile, water, tiles))

int64_t HashOfIcons(const GameplayLevel& level);

/// A board in the middle of its play: what lies where, by the tiles' numbers, and what is no more as it was
/// dealt.
struct TapIntoItChallengeLevelState {
    bool isIncompleted = false;
    std::string levelName;
    int subLevelNumber = 0;
    std::vector<int> boardTiles, inventoryTiles;
    std::vector<int> heldTiles;  ///< those in bags and boxes
    std::vector<PlayedTile> changedTiles;
    Deal deal;

    static constexpr FieldNote fieldNotes[] = {
        {"boardTiles", AnyNumber}, {"inventoryTiles", AnyNumber}, {"heldTiles", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(TapIntoItChallengeLevelState, (),
                      (isIncompleted, levelName, subLevelNumber, boardTiles, inventoryTiles, heldTiles,
                       changedTiles, deal))

/// Remembers how a board was dealt, so that it can be left in the middle of its play and come back.
class DealtBoard {
public:
    explicit DealtBoard(const TileBoard& board);

    /// Notes how the tiles lie now, on the board and in the rack.
    void Leave(const TileBoard& board, const std::vector<TilePtr>& rack,
               TapIntoItChallengeLevelState& left) const;
    /// Lays the tiles of a board that was just dealt as they were left. Gives those that belong into the
    /// rack; they still lie on the board.
    std::vector<TilePtr> ComeBack(const TapIntoItChallengeLevelState& left, TileBoard& board) const;

private:
    std::vector<std::pair<TilePtr, PlayedTile>> _tiles;  ///< with what each one was then
};

}  // namespace vantrel

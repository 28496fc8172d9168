#pragma once

#include <optional>
#include <vector>

#include "game/ground/items/items.h"

namespace vantrel {

class Random;

enum class TilesOfFortuneRewardType { Small = 0, Medium = 1, Big = 2 };
BOOST_DESCRIBE_ENUM(TilesOfFortuneRewardType, Small, Medium, Big)

struct TilesOfFortuneTileSet {
    TilesOfFortuneRewardType Type{};
    int AppearCount = 0;  ///< how many tiles of it lie on the board
    Items Reward = {};    ///< when the server says nothing of it
};
BOOST_DESCRIBE_STRUCT(TilesOfFortuneTileSet, (), (Type, AppearCount, Reward))

/// One game of the tiles of fortune. All tiles lie face down, and are turned one by one until enough of a
/// kind lie open.
class TilesOfFortuneGame {
public:
    /// Lays out `tilesCount` tiles of these sets, in any order. Where they have too few, more of each kind
    /// come along, so that somebody can win.
    TilesOfFortuneGame(const std::vector<TilesOfFortuneTileSet>& sets, size_t tilesCount, int requiredTiles,
                       Random& random);

    size_t TilesCount() const { return _tiles.size(); }
    TilesOfFortuneRewardType TypeOf(size_t tile) const { return _tiles.at(tile).type; }
    bool IsFlipped(size_t tile) const { return _tiles.at(tile).isFlipped; }

    /// Turns a tile over. False for one that lies open already, and once the game is won.
    bool Flip(size_t tile);
    std::optional<TilesOfFortuneRewardType> Winner() const { return _winner; }

private:
    struct Tile {
        TilesOfFortuneRewardType type;
        bool isFlipped = false;
    };

    std::vector<Tile> _tiles;
    const int _requiredTiles;
    std::optional<TilesOfFortuneRewardType> _winner;
};

}  // namespace vantrel

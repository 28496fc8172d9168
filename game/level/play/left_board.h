#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/records/type_of.h"

namespace vantrel {

/// Everything that a deal depends on besides the level. By the same one, a board gets the same icons again.
struct Deal {
    int64_t number = 0;  ///< what chance goes by; 0 for none
    int64_t level = 0;   ///< the hash of what its author has drawn
    int garden = 1;      ///< the player's newest one
    int icons = 0;       ///< how many there are: their numbers mean others when an event brings its own
    int wantedTile = 0;  ///< the icon that an event collects
    bool water = false;  ///< somebody collects it

    bool operator==(const Deal&) const = default;
};
BOOST_DESCRIBE_STRUCT(Deal, (), (number, level, garden, icons, wantedTile, water))

/// A board in the middle of its play: what lies where, by the tiles' numbers.
struct TapIntoItChallengeLevelState {
    bool isIncompleted = false;
    std::string levelName;
    int subLevelNumber = 0;
    std::vector<int> boardTiles, inventoryTiles;
    /// The icons of those in the rack, since a joker has taken its own only there.
    std::vector<int> inventoryTypes;
    Deal deal;

    /// The icon that a tile had in the rack, 0 for none.
    int TypeInRack(int id) const {
        const auto place =
            static_cast<size_t>(std::ranges::find(inventoryTiles, id) - inventoryTiles.begin());
        return place < inventoryTypes.size() ? inventoryTypes[place] : 0;
    }
};
BOOST_DESCRIBE_STRUCT(TapIntoItChallengeLevelState, (),
                      (isIncompleted, levelName, subLevelNumber, boardTiles, inventoryTiles, inventoryTypes,
                       deal))

}  // namespace vantrel

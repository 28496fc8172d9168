#pragma once

#include <string>
#include <vector>

#include "engine/records/type_of.h"

namespace vantrel {

struct TapIntoItChallengeLevelState {
    bool isIncompleted = false;
    std::string levelName;
    int subLevelNumber = 0;
    std::vector<int> boardTiles, inventoryTiles;
};
BOOST_DESCRIBE_STRUCT(TapIntoItChallengeLevelState, (),
                      (isIncompleted, levelName, subLevelNumber, boardTiles, inventoryTiles))

}  // namespace vantrel

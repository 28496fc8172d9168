#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/records/open_record.h"
#include "game/ground/items/items.h"

namespace vantrel {

struct UserScene {
    int sceneId = 0;
    std::vector<int> achievedItems;
};
BOOST_DESCRIBE_STRUCT(UserScene, (), (sceneId, achievedItems))

/// A reward that was earned but not yet handed over. It waits here so that no crash can lose it or pay it
/// twice.
struct PendingGrant {
    std::string id;  ///< what earned it: "completed_level_reward"
    Items items;
    // Of a chest that waits to be opened:
    std::string skin;
    bool isDoubledByPass = false;
    bool canDouble = false;  ///< for an advertisement
    bool isDoubledByAd = false;
    std::string giver;  ///< the feature that asks after it, none when nobody does
    Value details;      ///< which that feature wants back
};
BOOST_DESCRIBE_STRUCT(PendingGrant, (),
                      (id, items, skin, isDoubledByPass, canDouble, isDoubledByAd, giver, details))

/// The player's record, which is the save data: what all features share, and beside it the part of each
/// feature.
struct UserStateData : OpenRecord<UserStateData> {
    int currentLevel = 0;  ///< the next one to play, not the last one won
    std::string userName;
    std::vector<UserScene> scenes;  ///< the last one is the current scene
    UserCurrencyData currencyData;
    int64_t infiniteLivesExpireTime = 0;
    int64_t lastLoginTime = 0;
    std::vector<PendingGrant> pendingGrants;
    bool isInitialInventoryPending = false;  ///< the server's starting balances have not been taken over yet
};
BOOST_DESCRIBE_STRUCT(UserStateData, (),
                      (currentLevel, userName, scenes, currencyData, infiniteLivesExpireTime, lastLoginTime,
                       pendingGrants, isInitialInventoryPending))
extern template const RecordInfo& RecordOf<UserStateData>();

}  // namespace vantrel

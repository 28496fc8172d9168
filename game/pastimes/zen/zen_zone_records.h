#pragma once

#include <vector>

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct ZenZoneData {
    int64_t expiresAt = 0;
    int currentLevelIndex = 0;
    bool playedInCurrentEvent = false, completed = false, announced = false, shareShown = false,
         shared = false;
};
BOOST_DESCRIBE_STRUCT(ZenZoneData, (),
                      (expiresAt, currentLevelIndex, playedInCurrentEvent, completed, announced, shareShown,
                       shared))

struct ZenZoneGameContent : BaseGameContentFeature {
    std::vector<ItemGameContent> reward, shareReward, announceReward;
};
BOOST_DESCRIBE_STRUCT(ZenZoneGameContent, (BaseGameContentFeature), (reward, shareReward, announceReward))

/// The zen zone's part of the player's record.
struct ZenZoneRecord {
    ZenZoneData zenZoneData;
};
BOOST_DESCRIBE_STRUCT(ZenZoneRecord, (), (zenZoneData))

/// The zen zone's part of the server's settings.
struct ZenZoneSettings {
    FeatureData<ZenZoneGameContent> zenZone;
};
BOOST_DESCRIBE_STRUCT(ZenZoneSettings, (), (zenZone))

}  // namespace vantrel

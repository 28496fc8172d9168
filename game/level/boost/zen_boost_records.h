#pragma once

#include "game/player/content/feature_data.h"

namespace vantrel {

struct ZenBoostData {
    int progress = 0;
};
BOOST_DESCRIBE_STRUCT(ZenBoostData, (), (progress))

/// The lucky petals' part of the player's record.
struct ZenBoostRecord {
    ZenBoostData zenBoostData;
};
BOOST_DESCRIBE_STRUCT(ZenBoostRecord, (), (zenBoostData))

/// The settings of the lucky petals that come with the pictures and levels: without them there are none,
/// whatever the server says.
struct ZenBoostConfig {
    bool isEnabled = false;
};
BOOST_DESCRIBE_STRUCT(ZenBoostConfig, (), (isEnabled))

struct ZenBoostGameContent : BaseGameContentFeature {
    int levelStreak = 0;  ///< servers name it, but it always takes three wins

    static constexpr FieldNote fieldNotes[] = {{"levelStreak", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(ZenBoostGameContent, (BaseGameContentFeature), (levelStreak))

/// The lucky petals' part of the server's settings.
struct ZenBoostSettings {
    FeatureData<ZenBoostGameContent> zenBoost;
};
BOOST_DESCRIBE_STRUCT(ZenBoostSettings, (), (zenBoost))

}  // namespace vantrel

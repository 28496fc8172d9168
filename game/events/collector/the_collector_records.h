/*
 * Holds what is stored for the player and what the server sets for the collector, as plain data
 * without behaviour. The descriptions list the fields by name for code that walks over them, so a
 * new field has to be added to its list as well, or such code will not see it.
 */
#pragma once

#include <string>
#include <vector>

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct TheCollectorData {
    int64_t endsAt = 0, featureExpiresAt = 0;
    // Before the first tier this is -1, which the note below allows. A cycle that has begun stands
    // at 0.
    int tierIndex = -1;
    std::string tileSpriteName;
    bool announced = false;
    // Counts for the current tier and includes lastCollectAmount, which the popup subtracts to
    // find where its bar starts.
    int collectedAmount = 0;
    bool firstTimeInfoShown = false;
    int lastCollectAmount = 0, doubleRewardsUsed = 0;  ///< the first one in the last level

    static constexpr FieldNote fieldNotes[] = {{.field = "tierIndex", .least = -1},
                                               {.field = "lastCollectAmount", .most = 500}};
};
BOOST_DESCRIBE_STRUCT(TheCollectorData, (),
                      (endsAt, featureExpiresAt, tierIndex, tileSpriteName, announced, collectedAmount,
                       firstTimeInfoShown, lastCollectAmount, doubleRewardsUsed))

struct TheCollectorTierData {
    // The popup divides by collectAmount, hence the least value of 1 below.
    int collectAmount = 0, durationInMin = 0;
    ItemGameContent reward;

    static constexpr FieldNote fieldNotes[] = {{.field = "collectAmount", .least = 1},
                                               {.field = "durationInMin", .least = 1}};
};
BOOST_DESCRIBE_STRUCT(TheCollectorTierData, (), (collectAmount, durationInMin, reward))

struct TheCollectorGameContent : BaseGameContentFeature {
    // Taken in order and then from the start again. Without any, the event has no milestones.
    std::vector<TheCollectorTierData> tiers;
    CommonAdSettings adSettings;

    static constexpr FieldNote fieldNotes[] = {{"adSettings", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(TheCollectorGameContent, (BaseGameContentFeature), (tiers, adSettings))

/// The collector's part of the player's record.
struct TheCollectorRecord {
    TheCollectorData theCollectorData;
};
BOOST_DESCRIBE_STRUCT(TheCollectorRecord, (), (theCollectorData))

/// The collector's part of the server's settings.
struct TheCollectorSettings {
    FeatureData<TheCollectorGameContent> theCollector;
};
BOOST_DESCRIBE_STRUCT(TheCollectorSettings, (), (theCollector))

}  // namespace vantrel

#pragma once

#include <string>
#include <vector>

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct YinYangEventState {
    int milestoneIndex = 0, collectedSymbols = 0, availableSymbols = 0, lastCollectedSymbols = 0;
    int64_t endTime = 0;
    int doubleRewardsUsed = 0;
};
BOOST_DESCRIBE_STRUCT(YinYangEventState, (),
                      (milestoneIndex, collectedSymbols, availableSymbols, lastCollectedSymbols, endTime,
                       doubleRewardsUsed))

struct MilestoneGc {
    int symbolsRequired = 0;
    std::string rewardImageName;
    std::vector<ItemGameContent> reward;

    static constexpr FieldNote fieldNotes[] = {{.field = "symbolsRequired", .least = 1}};
};
BOOST_DESCRIBE_STRUCT(MilestoneGc, (), (symbolsRequired, rewardImageName, reward))

struct YinYangTilesGc {
    int minNormalTiles = 0;  ///< the entry serves levels that have so many
    int yinYangPairs = 0;
};
BOOST_DESCRIBE_STRUCT(YinYangTilesGc, (), (minNormalTiles, yinYangPairs))

struct YinYangEventGameContent : BaseGameContentFeature {
    std::vector<MilestoneGc> milestones;
    std::vector<YinYangTilesGc> yinYangTilesAmount;
    CommonAdSettings adSettings;

    static constexpr FieldNote fieldNotes[] = {{"adSettings", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(YinYangEventGameContent, (BaseGameContentFeature),
                      (milestones, yinYangTilesAmount, adSettings))

/// The yin and yang event's part of the player's record.
struct YinYangRecord {
    YinYangEventState yinYangEvent;
};
BOOST_DESCRIBE_STRUCT(YinYangRecord, (), (yinYangEvent))

/// The yin and yang event's part of the server's settings.
struct YinYangSettings {
    FeatureData<YinYangEventGameContent> yinYangDash;
};
BOOST_DESCRIBE_STRUCT(YinYangSettings, (), (yinYangDash))

}  // namespace vantrel

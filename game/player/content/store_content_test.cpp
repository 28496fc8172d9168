#include "game/player/content/store_content.h"

#include <gtest/gtest.h>

#include "engine/records/json.h"
#include "game/player/content/difficulty_content.h"

namespace vantrel {
namespace {

TEST(AdPlacementTest, ChosenLevelsReplaceTheSwitches) {
    InterstitialLevelPlacements placements;
    placements.regularLevel = true;
    EXPECT_TRUE(placements.CanPlayAd(11, false));
    EXPECT_FALSE(placements.CanPlayAd(11, true));

    placements.specificLevels = {{10, -1, 3}, {5, 5, 0}, {200, 210, -1}};
    for (const int level : {5, 10, 13, 1000, 200, 201, 209})
        EXPECT_TRUE(placements.CanPlayAd(level, false)) << level;
    for (const int level : {4, 6, 9, 11, 212}) EXPECT_FALSE(placements.CanPlayAd(level, false)) << level;
}

TEST(DifficultyContentTest, ReadsWhatTheServerCallsLong) {
    DynamicDifficultyRatioWeights weights;
    ASSERT_TRUE(FromJson(R"({"long": 0.5, "longCount": 100})", weights));
    EXPECT_EQ(weights.long_, 0.5f);
    EXPECT_EQ(ToJson(weights).substr(0, 11), R"({"long":0.5)");
}

}  // namespace
}  // namespace vantrel

#include <gtest/gtest.h>

#include <set>

#include "engine/base/random.h"
#include "game/level/play/level_fixture.h"
#include "game/level/special/gift_controller.h"
#include "game/level/special/gift_records.h"
#include "game/level/special/gift_tiles_feature.h"

namespace vantrel {
namespace {

TEST(GiftTest, HoldsWhatThePlayersLevelOffers) {
    const auto coins = [](float weight, int amount) {
        return SurpriseSurpriseReward{
            weight, {{.amount = amount, .type = "coin", .variant = "", .skin = "", .contents = {}}}};
    };
    const SurpriseSurprisGameContent content{
        .tiers = {{5, {coins(1, 1), coins(3, 2), coins(0, 3)}}, {20, {coins(1, 4)}}}, .adSettings = {}};
    const struct {
        int level;
        std::set<int64_t> amounts;
    } cases[] = {{1, {1, 2}}, {15, {1, 2}}, {20, {4}}, {25, {4}}};
    for (const auto& test : cases) {
        Random random(1);
        std::set<int64_t> drawn;
        for (int draw = 0; draw < 100; ++draw)
            drawn.insert(TotalOf(GenerateSurpriseSurpriseReward(content, test.level, random)._coins));
        EXPECT_EQ(drawn, test.amounts) << "level " << test.level;
    }
    Random random(1);
    EXPECT_FALSE(GenerateSurpriseSurpriseReward({}, 1, random).Any());
    const std::vector<SurpriseSurpriseReward> weightless{coins(0, 1)};
    EXPECT_EQ(DrawByWeight(weightless, &SurpriseSurpriseReward::weight, random), nullptr);
}

TEST_F(LevelTest, AGiftThatNobodyHasTakenComesWithTheNextLevel) {
    Add<GiftTilesFeature>();
    LoadPlayer();
    user->AddPendingGrant(GiftController::Grant, Some(ItemType::Coins, 5));
    GameplayLevel next(LevelData(), random);
    gameplay->OnLevelPrepared.Raise(next);
    EXPECT_EQ(Coins(), 1005);
}

}  // namespace
}  // namespace vantrel

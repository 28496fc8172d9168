#include "game/level/difficulty/dynamic_difficulty_feature.h"

#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/shop/shop_feature.h"
#include "game/level/difficulty/difficulty_records.h"
#include "game/level/play/level_fixture.h"

namespace vantrel {
namespace {

TEST_F(LevelTest, LostLevelsSpeakForEasierOnes) {
    Add<MailboxFeature>();
    Add<ShopFeature>();
    Add<DynamicDifficultyFeature>();
    LoadPlayer();
    content->GameContent(&DifficultySettings::dynamicDifficulty).data.emplace().scores = {.win = 1};
    for (const bool isWon : {true, false}) gameplay->OnLevelEnded.Raise(isWon);
    const auto scores = Stored<DifficultyRecord>().dynamicDifficultyData.levelScores;
    ASSERT_EQ(scores.size(), 2u);
    EXPECT_LT(scores[0], scores[1]) << "the latest one comes first";
}

}  // namespace
}  // namespace vantrel

#include "game/level/progress/level_feature.h"

#include "game/level/play/shipped_content_fixture.h"

namespace vantrel {
namespace {

using LevelFeatureTest = ShippedContentTest;

TEST_F(LevelFeatureTest, GoesOnAfterTheLastLevelThoughSomeThatComeAgainAreMissing) {
    core.assets.data["config/FeatureConfigs/LevelFeatureConfig"] =
        R"({"RealLevelsRange": {"x": 1, "y": 9999}})";
    LoadPlayer();
    int loaded = 0;
    for (int level = 20'000; level < 20'020; ++level) {
        features->Resolve<LevelFeature>()->LoadLevel(
            level, [&loaded](const LevelData* data) { loaded += data != nullptr; });
    }
    LetItLoad();
    EXPECT_EQ(loaded, 20);
}

}  // namespace
}  // namespace vantrel

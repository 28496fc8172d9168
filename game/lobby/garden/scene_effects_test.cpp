#include "game/lobby/garden/scene_effects.h"

#include <gtest/gtest.h>

#include "test_support/screen_services.h"

namespace vantrel {
namespace {

TEST(SceneEffectsTest, WaterLiesInFrontAndALightReachesTheBarsEnd) {
    ScreenServices game{
        {{"Sea", R"({"Canvas": {"_layer": "Popups", "_order": 7}, "children": [
            {"name": "sea", "UnderwaterSceneView": {"_effectCanvas": "rays"}, "children": [{"name": "rays", "Canvas": {}}]},
            {"name": "lamp", "size": [10, 10], "position": [-100, 0]},
            {"name": "bar", "size": [200, 20], "position": [0, 300]},
            {"name": "trail", "SceneTrailView": {"_fxTrail": "light", "_fxBurst": "burst"},
             "children": [{"name": "light"}, {"name": "burst"}]}]})"}},
        {[](std::vector<const ComponentClass*>& classes) {
            classes.insert(classes.end(), {&ClassOf<UnderwaterSceneView>(), &ClassOf<SceneTrailView>()});
        }}};
    SceneObject& screen = *game.views.Create(game.scene, "Sea", nullptr);
    game.Frames(2);
    EXPECT_EQ(screen.FindBelow("rays")->Get<Canvas>()->Order(), 7);

    auto& trail = *screen.FindBelow("trail")->Get<SceneTrailView>();
    int ended = 0;
    const Subscription end = trail.OnComplete.Add([&ended] { ++ended; });
    trail.PlayTrail(*screen.FindBelow("lamp"), *screen.FindBelow("bar"), 0.75f);
    EXPECT_EQ(trail.Object().LocalPosition().x, -100);
    game.Seconds(3);
    EXPECT_EQ(ended, 0);
    EXPECT_NEAR(trail.Object().LocalPosition().x, 50, 0.1f);
    EXPECT_NEAR(trail.Object().LocalPosition().y, 300, 0.1f);
    game.Seconds(1);
    EXPECT_EQ(ended, 1);
}

}  // namespace
}  // namespace vantrel

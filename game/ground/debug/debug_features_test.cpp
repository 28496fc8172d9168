/*
 * Runs one scenario against the debug skip and activation features twice, once as QA and once as
 * production. The loop builds services, preferences and resolver anew, so nothing carries over
 * from one run to the other.
 */
#include "game/ground/debug/debug_features.h"

#include <gtest/gtest.h>

#include "test_support/core_services.h"

namespace vantrel {
namespace {

TEST(DebugFeaturesTest, CountOnlyWhereTheyAreShownAndNeverForPlayers) {
    for (const bool isForPlayers : {false, true}) {
        CoreServices core;
        core.preferences.SetInt("Debug_SkipAd", 1);
        // 2 is neither 0 nor 1, so this catches a check that takes any nonzero number as on.
        core.preferences.SetInt("Debug_SkipLobbyPopups", 2);
        ConfigResolver configs(core.assets, core.preferences,
                               isForPlayers ? Environment::production : Environment::qa);
        FeatureResolver features;
        features.Init(core.services, configs);
        auto& skips = features.Inject<DebugSkipAnimationFeature>(
            std::make_shared<DebugSkipAnimationFeature>(core.preferences));
        auto& activation = features.Inject<DebugActivateFeature>(std::make_shared<DebugActivateFeature>());
        features.InitFeatures();

        EXPECT_FALSE(skips.Skips(DebugSkip::SkipAd)) << "nobody has shown it yet";
        skips.LoadData();
        EXPECT_EQ(skips.Skips(DebugSkip::SkipAd), !isForPlayers);
        EXPECT_FALSE(skips.Skips(DebugSkip::SkipLobbyPopups)) << "only 1 is on";
        EXPECT_FALSE(activation.AreFeaturesActive());
        activation.SetFeaturesActive(true);
        EXPECT_EQ(activation.AreFeaturesActive(), !isForPlayers);

        // The write is expected in both environments. The key differs from the enumerator's name,
        // so it can't be derived from it.
        skips.SetSkip(DebugSkip::SkipGameplayAnimations, true);
        EXPECT_EQ(core.preferences.GetInt("Debug_GameplayLobbyAnimation"), 1);
    }
}

}  // namespace
}  // namespace vantrel

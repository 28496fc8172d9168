#pragma once

#include <gtest/gtest.h>

#include "engine/animation/tweens.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "test_support/text_assets.h"

namespace vantrel {

/// An object in a scene whose frames the test steps, and a record of who called back.
class AnimationFixture : public testing::Test {
protected:
    void Step(float seconds, int times = 1) {
        for (int i = 0; i < times; ++i) {
            clock.Step(seconds);
            scene.StartNew();
            scene.Update();
            tweens.Update();
            scene.LateUpdate();
            scene.Layout();
            scene.EndFrame();
        }
    }
    std::function<void()> Note(const char* text) {
        return [this, text] { calls += text; };
    }

    std::string calls;
    Clock clock;
    Random random;
    Tweens tweens{clock, random};
    TextAssets assets;
    Scene scene{Engine{.clock = &clock, .decoration = &random, .assets = &assets, .tweens = &tweens}};
    SceneObject& object = scene.Create("object");
};

}  // namespace vantrel

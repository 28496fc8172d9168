#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/animation/tweens.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/named_calls.h"
#include "engine/scene/scene.h"
#include "test_support/log_recorder.h"
#include "test_support/text_assets.h"

namespace vantrel {
namespace {

std::string calls;

class Listener : public Component, public INamedCalls {
public:
    void OnNamedCall(std::string_view method) override { calls += std::string(method) + " "; }

private:
    BOOST_DESCRIBE_CLASS(Listener, (Component), (), (), ())
};

class AnimationTest : public testing::Test {
protected:
    AnimationTest() { calls.clear(); }
    void Step(float seconds, int times = 1) {
        for (int i = 0; i < times; ++i) {
            clock.Step(seconds);
            scene.StartNew();
            scene.Update();
            tweens.Update();
            scene.EndFrame();
        }
    }
    std::function<void()> Note(const char* text) {
        return [text] { calls += text; };
    }

    Clock clock;
    Random random;
    Tweens tweens{clock, random};
    TextAssets assets;
    Scene scene{Engine{.clock = &clock, .random = &random, .assets = &assets, .tweens = &tweens}};
    SceneObject& object = scene.Create("object");
};

TEST_F(AnimationTest, ClipsMoveWhatTheyNameAndCallBack) {
    assets.data["clips/In"] = R"({"tracks":{"scale":[[0,0.5],[1,2,"Linear"]],"icon.+y":[[0,0],[1,10,"Linear"]]},
                                  "calls":{"0.5":"Half"}})";
    object.Add<Listener>();
    SceneObject& icon = object.AddChild("icon");
    icon.SetLocalPosition({0, 5});
    Animator& animator = object.Add<Animator>();
    animator.ExpectCall("Half");
    animator.ExpectCall("Paid");
    animator.SetTrigger("In");
    EXPECT_TRUE(animator.IsInTransition());
    animator.OnStateEnd(Note("first "));  // nothing plays yet: told when "In" takes over
    Step(0.25f);
    EXPECT_EQ(animator.State(), "In");
    EXPECT_NEAR(icon.LocalPosition().y, 7.5f, 1e-4);
    animator.OnStateEnd(Note("end "));
    Step(0.25f, 4);
    EXPECT_EQ(calls, "first Half Paid end ");
    EXPECT_EQ(object.LocalScale(), (Vec2{2, 2}));
    EXPECT_GE(animator.NormalizedTime(), 1);

    animator.ExpectCall("Reward");
    animator.Play("Nothing");  // there is no such clip
    Step(0.1f);
    EXPECT_EQ(calls, "first Half Paid end Reward ");
    animator.Pose("In", 0);
    Step(1);
    EXPECT_EQ(object.LocalScale(), (Vec2{0.5f, 0.5f}));
}

TEST_F(AnimationTest, BrokenClipsNameTheirFault) {
    const struct {
        const char *json, *fault;
    } cases[] = {{"{", "broken"},
                 {R"({"tracks":{"colour":[[0,1]]}})", "colour"},
                 {R"({"tracks":{"x":[[0]]}})", "time, value"},
                 {R"({"tracks":{"x":[[0,1,"Wobble"]]}})", "Wobble"},
                 {R"({"tracks":{"position":[[0,[1]]]}})", "2 numbers"}};
    for (const auto& [json, fault] : cases) {
        std::string error;
        EXPECT_EQ(Clip::Parse(json, &error), nullptr);
        EXPECT_NE(error.find(fault), std::string::npos) << error;
    }
}

}  // namespace
}  // namespace vantrel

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

TEST_F(AnimationTest, ATweenReachesItsEndAndSaysSoOnce) {
    tweens.MoveLocal(object, {2, 4}, 1)->SetEase(Ease::Linear)->SetDelay(0.5f)->OnComplete(Note("end "));
    Step(0.25f, 4);
    EXPECT_NEAR(object.LocalPosition().x, 1, 1e-5);
    Step(0.25f, 4);
    EXPECT_EQ(object.LocalPosition(), Vec3(2, 4));
    EXPECT_EQ(calls, "end ");
    EXPECT_TRUE(tweens.IsEmpty());
    tweens.Rotate(object, 90, 0)->OnComplete(Note("now "));
    Step(0.1f);
    EXPECT_EQ(object.LocalRotation(), 90);
    EXPECT_EQ(calls, "end now ");
}

TEST_F(AnimationTest, ThreeWaysToStop) {
    const TweenPtr killed = tweens.MoveLocalX(object, 10, 1)->OnComplete(Note("killed "));
    Step(0.5f);
    killed->Kill();
    const float stopped = object.LocalPosition().x;
    Step(1);
    EXPECT_EQ(object.LocalPosition().x, stopped);
    tweens.MoveLocalX(object, 20, 1)->OnComplete(Note("completed "))->Complete();
    EXPECT_EQ(object.LocalPosition().x, 20);
    tweens.MoveLocalX(object, 30, 1)->OnComplete(Note("silent "))->Complete(false);
    EXPECT_EQ(object.LocalPosition().x, 30);
    tweens.DelayedCall(&object, 1, Note("orphan "));
    object.Destroy();
    Step(2);
    EXPECT_EQ(calls, "completed ");
}

TEST_F(AnimationTest, SequencesKeepTheirOrder) {
    const auto sequence = tweens.NewSequence(&object);
    sequence->AppendInterval(1)->AppendCallback(Note("a"));
    sequence->Append(tweens.MoveLocalX(object, 1, 1)->OnComplete(Note("b")));
    sequence->Join(tweens.MoveLocalY(object, 1, 3)->OnComplete(Note("d")));
    sequence->InsertCallback(3.5f, Note("c"))->AppendCallback(Note("e"))->OnComplete(Note("f"));
    EXPECT_NEAR(sequence->Length(), 4, 1e-5);
    Step(0.5f, 2);
    EXPECT_EQ(calls, "a");
    Step(0.5f, 7);
    EXPECT_EQ(calls, "abcdef");
    EXPECT_EQ(object.LocalPosition(), Vec3(1, 1));
}

TEST_F(AnimationTest, ShakesAndPunchesComeToRest) {
    object.SetLocalPosition({3, 4});
    tweens.ShakeLocal(object, 0.5f, 1);
    tweens.PunchScale(object, {-0.2f, -0.2f}, 0.2f);
    Step(0.05f);
    EXPECT_NE(object.LocalPosition(), Vec3(3, 4));
    EXPECT_NE(object.LocalScale(), (Vec2{1, 1}));
    Step(0.05f, 12);
    EXPECT_EQ(object.LocalPosition(), Vec3(3, 4));
    EXPECT_EQ(object.LocalScale(), (Vec2{1, 1}));
}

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

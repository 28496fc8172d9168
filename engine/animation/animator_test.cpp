#include "engine/animation/animator.h"

#include <filesystem>

#include "engine/animation/animation_fixture.h"
#include "engine/scene/named_calls.h"
#include "engine/storage/files.h"

namespace vantrel {
namespace {

class Listener : public Component, public INamedCalls {
public:
    std::vector<NamedMethod> NamedMethods() override {
        std::vector<NamedMethod> methods;
        for (const char* name : {"Half", "Land", "Paid", "Reward", "Stand"})
            methods.emplace_back(name, [this, name] { heard(name); });
        return methods;
    }
    std::function<void(std::string_view)> heard;

private:
    BOOST_DESCRIBE_CLASS(Listener, (Component), (), (), ())
};

class AnimatorTest : public AnimationFixture {
protected:
    AnimatorTest() {
        listener.heard = [this](std::string_view method) { calls += std::string(method) + " "; };
        assets.data["clips/Bob"] = R"({"loop":true,"tracks":{"+y":[[0,0],[1,8,"Linear"],[2,0,"Linear"]]}})";
        assets.data["clips/Jump"] =
            R"({"tracks":{"+y":[[0,0],[1,8],[2,0]]},"calls":{"1.5":"Land","2":"Stand"}})";
    }

    Listener& listener = object.Add<Listener>();
    Animator& animator = object.Add<Animator>();
};

TEST_F(AnimatorTest, ATriggerPlaysTheClipOfItsName) {
    assets.data["clips/In"] =
        R"({"tracks":{"scale":[[0,0.5],[1,2,"Linear"]],"icon.+y":[[0,0],[1,10,"Linear"]]},
                                  "calls":{"0.5":"Half"}})";
    SceneObject& icon = object.AddChild("icon");
    icon.SetLocalPosition({0, 5});
    animator.ExpectCall("Half");
    animator.ExpectCall("Paid");
    animator.SetTrigger("In");
    EXPECT_TRUE(animator.IsInTransition());
    Step(0.25f);
    EXPECT_FALSE(animator.IsInTransition());
    EXPECT_EQ(animator.Current(), "In");
    EXPECT_NEAR(icon.LocalPosition().y, 7.5f, 1e-4);
    animator.OnEnd(Note("end "));
    Step(0.25f, 4);
    EXPECT_EQ(calls, "Half Paid end ");
    EXPECT_EQ(object.LocalScale(), (Vec2{2, 2}));
    EXPECT_EQ(animator.NormalizedTime(), 1);
    EXPECT_FALSE(animator.IsPlaying());

    animator.ExpectCall("Reward");
    animator.SetBool("Missing", true);
    Step(0.1f);
    EXPECT_TRUE(animator.GetBool("Missing"));
    EXPECT_EQ(animator.Current(), "Missing");
    EXPECT_EQ(calls, "Half Paid end Reward ");
    animator.SetBool("Missing", false);
    Step(0.1f);
    EXPECT_EQ(animator.Current(), "NotMissing");
}

TEST_F(AnimatorTest, AJumpToTheEndStillMakesTheCallThere) {
    animator.Play("Jump");
    animator.Play(animator.Current(), 1);
    EXPECT_EQ(animator.NormalizedTime(), 1);
    Step(0.1f);
    EXPECT_EQ(calls, "Stand ");
    animator.Play("Jump");
    animator.Skip();
    EXPECT_EQ(calls, "Stand Land Stand ");
}

TEST_F(AnimatorTest, EveryEndIsToldOnce) {
    const struct {
        const char *what, *clip, *told;
        std::function<void()> stop;
    } cases[] = {
        {"replaced", "Jump", "end ", [&] { animator.Play("Bob"); }},
        {"stopped", "Jump", "end ", [&] { animator.Stop(); }},
        {"posed", "Jump", "end ", [&] { animator.Pose("Bob", 0); }},
        {"switched off", "Jump", "Land Stand end ", [&] { animator.SetEnabled(false); }},
        {"hidden", "Jump", "Land Stand end ", [&] { object.SetActive(false); }},
        {"first round of a loop", "Bob", "end ", [&] { Step(0.25f, 20); }},
    };
    for (const auto& [what, clip, told, stop] : cases) {
        object.SetActive(true);
        animator.SetEnabled(true);
        animator.Stop();
        calls.clear();
        animator.Play(clip);
        animator.OnEnd(Note("end "));
        Step(0.25f);
        stop();
        Step(0.25f);
        EXPECT_EQ(calls, told) << what;
    }

    object.SetActive(false);
    calls.clear();
    animator.Play("Jump");  // while it is hidden
    animator.OnEnd(Note("end "));
    Step(0.1f);
    EXPECT_EQ(calls, "Land Stand end ");
}

TEST_F(AnimatorTest, APoseStaysAndAClipGoesOnWhenSwitchedOnAgain) {
    animator.Pose("Jump", 0.5f);
    animator.SetEnabled(false);
    Step(0.5f, 3);
    animator.SetEnabled(true);
    Step(0.5f, 3);
    EXPECT_EQ(object.LocalPosition().y, 8);

    animator.Play("Bob");
    Step(0.25f);
    object.SetActive(false);
    Step(0.25f, 3);
    EXPECT_NEAR(object.LocalPosition().y, 2, 1e-4);
    object.SetActive(true);
    Step(0.25f);
    EXPECT_NEAR(object.LocalPosition().y, 4, 1e-4);
    Step(0.25f, 7);
    EXPECT_GE(animator.NormalizedTime(), 1);  // also for whoever waits for a loop
    EXPECT_TRUE(animator.IsPlaying());
}

TEST_F(AnimatorTest, AnObjectThatATweenSwitchesOnIsFirstDrawnInItsClip) {
    assets.data["clips/Grow"] = R"({"tracks":{"scale":[[0,0],[1,1,"Linear"]]}})";
    const FieldInfo* start = ClassOf<Animator>().fields->Find("_startState");
    *static_cast<std::string*>(start->In(static_cast<void*>(&animator))) = "Grow";
    object.SetActive(false);
    tweens.DelayedCall(nullptr, 0.05f, [this] { object.SetActive(true); });
    Step(0.1f);
    EXPECT_TRUE(object.IsActive());
    EXPECT_EQ(object.LocalScale(), (Vec2{0, 0}));
}

TEST_F(AnimatorTest, ClipsCutShortLeaveNothingBehind) {
    for (const char* next : {"Jump", "Bob", "Missing"}) {
        animator.Play("Jump");
        Step(0.25f, 3);
        animator.Pose(next, 0.2f);
        animator.Play(next);
        EXPECT_EQ(object.LocalPosition().y, 0) << next;
    }
}

TEST_F(AnimatorTest, CallsMayDoAnything) {
    listener.heard = [this](std::string_view method) {
        calls += std::string(method) + " ";
        if (calls == "Land ") animator.Play("Jump");
        if (calls == "Land Land ") object.Destroy();
    };
    animator.Play("Jump");
    Step(2, 4);
    EXPECT_EQ(calls, "Land Land ");
}

TEST_F(AnimatorTest, PlayersKnowTheirClipsByName) {
    ClipPlayer& player = object.AddChild("child").Add<ClipPlayer>();
    player.Clips()["Out"] = "Jump";
    player.Play("Out");
    EXPECT_TRUE(player.IsPlaying());
    EXPECT_FALSE(player.Loops());
    Step(0.5f);
    EXPECT_GT(player.Object().LocalPosition().y, 0);
    player.Clips().clear();
    player.Play("Out");  // the content has no clip of that name
    EXPECT_EQ(player.Object().LocalPosition().y, 0);
    Step(0.5f);
    EXPECT_FALSE(player.IsPlaying());
}

TEST_F(AnimatorTest, ClipsMoveWhateverIsAddedToThem) {
    static float volume;
    AddClipProperty("volume", {1, [](SceneObject&) { return ClipValue{volume}; },
                               [](SceneObject&, const ClipValue& value) { volume = value[0]; }});
    assets.data["clips/Quiet"] = R"({"length":3,"tracks":{"volume":[[0,1],[1,0,"Linear"]]}})";
    animator.Play("Quiet");
    Step(0.25f);
    EXPECT_NEAR(volume, 0.75f, 1e-4);
}

TEST_F(AnimatorTest, BrokenClipsNameTheirFault) {
    const struct {
        const char *json, *fault;
    } cases[] = {{"{", "broken"},
                 {R"({"tracks":{"colour":[[0,1]]}})", "colour"},
                 {R"({"tracks":{"x":[[0]]}})", "time, value"},
                 {R"({"tracks":{"x":[[0,1,"Wobble"]]}})", "Wobble"},
                 {R"({"tracks":{"position":[[0,[1]]]}})", "2 numbers"},
                 {R"({"tracks":{"alpha":[[0,"half"]]}})", "half"},
                 {R"({"tracks":{"x":[[1,0],[0,1]]}})", "order of time"},
                 {R"({"calls":{"soon":"Pay"}})", "soon"},
                 {R"({"length":1,"calls":{"2":"Pay"}})", "last key or call"}};
    for (const auto& [json, fault] : cases) {
        std::string error;
        EXPECT_EQ(Clip::Parse(json, &error), nullptr) << json;
        EXPECT_NE(error.find(fault), std::string::npos) << error;
    }
}

TEST(ShippedClipsTest, AreWhole) {
    for (const auto& entry : std::filesystem::directory_iterator(CONTENT_FOLDER "/clips")) {
        std::string error;
        EXPECT_TRUE(Clip::Parse(ReadFile(entry.path()).value_or(""), &error))
            << entry.path() << ": " << error;
    }
}

}  // namespace
}  // namespace vantrel

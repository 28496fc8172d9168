#include "engine/animation/animation_fixture.h"
#include "engine/animation/components.h"
#include "engine/records/json.h"
#include "engine/render/components.h"
#include "engine/ui/components.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "framework/core/debugger.h"
#include "framework/effects/called_events.h"
#include "framework/effects/components.h"
#include "framework/effects/decorations.h"
#include "test_support/log_recorder.h"

namespace vantrel {
namespace {

/// Writes down by which names it is called.
class Witness : public Component, public INamedCalls {
public:
    std::string calls;
    std::vector<NamedMethod> NamedMethods() override {
        std::vector<NamedMethod> methods;
        for (const char* name :
             {"a", "b", "c", "complete", "end", "event", "off", "on", "run", "set", "start", "stop", "there"})
            methods.emplace_back(name, [this, name] { calls += std::string(name) + " "; });
        return methods;
    }

private:
    BOOST_DESCRIBE_CLASS(Witness, (Component), (), (), ())
};

class EffectsTest : public AnimationFixture {
protected:
    EffectsTest() {
        for (const ComponentRegistry::Fill fill :
             {AddRenderComponents, AddUiComponents, AddAnimationComponents, AddEffectComponents}) {
            _classes.Add(fill);
        }
        _classes.Add({&ClassOf<Witness>()});
    }
    SceneObject& Build(std::string text) {
        for (size_t at; (at = text.find('@')) != std::string::npos;) {  // "@Name" is a call of the witness
            const size_t end = text.find_first_of(" ,}]", at);
            text.replace(
                at, end - at,
                R"([{"target": "witness", "method": ")" + text.substr(at + 1, end - at - 1) + "\"}]");
        }
        Value view;
        EXPECT_TRUE(FromJson(text, view)) << text;
        return _views.Build(scene, view, nullptr, "test");
    }
    static std::string Calls(SceneObject& object) {
        return std::exchange(object.Find("witness")->Get<Witness>()->calls, {});
    }

private:
    ComponentRegistry _classes;
    ViewFiles _views{assets, _classes};
};

TEST_F(EffectsTest, AFadeThatIsOvertakenEndsWithoutAWord) {
    SceneObject& view = Build(R"({"CanvasGroup": {}, "children": [{"name": "witness", "Witness": {}}],
        "TweenCanvasGroup": {"_target": ".", "_states": [
          {"Name": "Away", "Alpha": 0, "Duration": 1, "Events": {"OnStartTween": @start, "OnFinishTween": @end}},
          {"Name": "There", "Alpha": 1, "Duration": 1, "Events": {"OnFinishTween": @there, "OnSetState": @set}}]}})");
    const auto& group = *view.Get<CanvasGroup>();
    CallByName(view, "TweenToState away");
    Step(0.1f, 5);
    CallByName(view, "TweenToState nowhere");
    CallByName(view, "TweenToState there");
    Step(0.1f, 12);
    EXPECT_EQ(Calls(view), "start there ");
    EXPECT_EQ(group.Alpha(), 1);
    CallByName(view, "TweenToState Away");
    Step(0.1f, 12);
    EXPECT_EQ(group.Alpha(), 0);
    CallByName(view, "SetState There");
    EXPECT_EQ(Calls(view), "start end set ");
}

TEST_F(EffectsTest, AChainOfCallsStopsWhenItIsTold) {
    const LogRecorder log;
    Debugger::IsEnableLogs = true;
    SceneObject& view = Build(R"({"children": [{"name": "witness", "Witness": {}}], "SequenceDelay": {
        "_events": {"OnSequenceRun": @run, "OnSequenceComplete": @complete, "OnSequenceStop": @stop},
        "_delays": [{"Delay": 1, "OnStart": @a, "OnComplete": @b}, {"Delay": 2, "OnComplete": @c}]}})");
    CallByName(view, "Run");
    Step(0.1f, 15);
    CallByName(view, "Stop");
    Step(0.1f, 30);
    EXPECT_EQ(Calls(view), "run a b stop ");
    CallByName(view, "Stop");
    CallByName(view, "Run");
    Step(0.1f, 32);
    EXPECT_EQ(Calls(view), "run a b c complete ");
    EXPECT_EQ(log.Count(LogType::Error), 0);
    CallByName(view, "Run");
    CallByName(view, "Run");
    EXPECT_EQ(log.Count(LogType::Error, "calls Run when previous routine is still running"), 1);
    Step(0.1f, 11);
    CallByName(view, "Stop");
    Step(0.1f, 30);
    EXPECT_EQ(Calls(view), "run a run a b b stop c complete ") << "the first one goes on";
}

TEST_F(EffectsTest, TriggersCallOnceEach) {
    SceneObject& view = Build(R"({"children": [{"name": "witness", "Witness": {}}],
        "EventsWithDelay": {"OnEvent": @event}, "EventsMono": {"_events": {"OnEnable": @on, "OnDisable": @off}}})");
    CallByName(view, "TriggerWithDelay 1");
    CallByName(view, "TriggerWithDelay 0.5");
    Step(0.1f, 12);
    EXPECT_EQ(Calls(view), "on event event ");
    CallByName(view, "TriggerWithDelay 1");
    CallByName(view, "TriggerWithDelay 0.5");
    CallByName(view, "StopDelay");
    Step(0.1f, 12);
    EXPECT_EQ(Calls(view), "event ");
}

TEST_F(EffectsTest, AnImageLosesItsColourAndGetsItBack) {
    SceneObject& view =
        Build(R"({"size": [9, 9], "Image": {}, "children": [{"name": "witness", "Witness": {}}],
        "ShaderControl": {"_shaderEffects": [
          {"EffectName": "grey", "ShaderParamName": "_Grey", "Time": 1, "OnTweenStart": @start, "OnTweenEnd": @end},
          {"EffectName": "grey", "ShaderParamName": "_Light", "Time": 1}]}})");
    const auto grey = [&] { return view.Get<Image>()->GetMaterial().GetFloat("_Grey"); };
    CallByName(view, "TweenShaderEffect grey");
    Step(0.1f, 5);
    EXPECT_NEAR(grey(), 0.5f, 0.11f);
    Step(0.1f, 7);
    EXPECT_EQ(grey(), 1);
    EXPECT_EQ(Calls(view), "start end ");
    CallByName(view, "Hide 0.5");
    Step(0.1f, 7);
    EXPECT_EQ(grey(), 0);
}

TEST_F(EffectsTest, ASpriteLeavesShadowsForAMoment) {
    SceneObject& sprite =
        Build(R"({"name": "comet", "SpriteRenderer": {}, "ShadowTrail": {"isShadowTrailActive": true}})");
    const auto shown = [&] {
        const SceneObject* pool = scene.Find("ShadowsPoolParent For comet");
        int count = 0;
        for (const auto& shadow : pool->Children()) count += shadow->IsActive();
        return count;
    };
    Step(1.0f / 60, 60);
    EXPECT_NEAR(shown(), 17, 1);
    sprite.SetActive(false);
    EXPECT_EQ(shown(), 0);
    sprite.Destroy();
    Step(0.1f);
    EXPECT_EQ(scene.Find("ShadowsPoolParent For comet"), nullptr);
}

TEST_F(EffectsTest, ThreeButtonsStandInTwoRows) {
    SceneObject& view = Build(R"({"size": [9, 9],
        "ButtonsLayoutView": {"_buttons": ["a", "b", "c", "d"], "_horizontalDynamicSize": true, "_verticalDynamicSize": true},
        "children": [{"name": "a", "size": [200, 100]}, {"name": "b", "active": false, "size": [200, 100]},
                     {"name": "c", "size": [200, 100]}, {"name": "d", "size": [200, 100]}]})");
    Step(0.1f);
    const auto at = [&](const char* name) { return view.Find(name)->Rect()->AnchoredPosition(); };
    EXPECT_EQ(view.Rect()->Size(), (Vec2{480, 264}));
    EXPECT_EQ(at("a"), (Vec2{-140, 82}));
    EXPECT_EQ(at("c"), (Vec2{140, 82}));
    EXPECT_EQ(at("d"), (Vec2{0, -82}));
}

TEST_F(EffectsTest, SlipsInAViewDoNoHarm) {
    const LogRecorder log;
    SceneObject& view = Build(R"({"children": [{"name": "aim", "position": [300, 0]},
        {"name": "lost", "Tween_MoveTo": {}},
        {"name": "found", "Tween_MoveTo": {"targetPosition": "aim"}},
        {"name": "busy", "TweenMoveX": {"moveAmount": 5}, "Tween_MoveTo": {"targetPosition": "aim"}},
        {"size": [9, 9], "Image": {}, "FlipBook": {"flipbookFrames": [null], "currentFrame": 90000000}},
        {"size": [9, 9], "Image": {}, "FlipBook": {"flipbookFrames": [null], "currentFrame": -1, "flipbookRate": 0}}]})");
    Step(0.1f, 12);
    EXPECT_EQ(view.Find("lost")->WorldPosition(), view.WorldPosition());
    EXPECT_EQ(view.Find("found")->WorldPosition(), view.Find("aim")->WorldPosition());
    EXPECT_LT(view.Find("busy")->LocalPosition().x, 6) << "it is under way already";
}

}  // namespace
}  // namespace vantrel

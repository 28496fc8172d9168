#include "engine/animation/animation_fixture.h"
#include "engine/animation/components.h"
#include "engine/records/json.h"
#include "engine/render/components.h"
#include "engine/render/draw_groups.h"
#include "engine/text/components.h"
#include "engine/ui/components.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "framework/ui/base_view.h"
#include "framework/ui/components.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/mistap_guard.h"
#include "framework/ui/pool.h"
#include "framework/ui/progress_view.h"
#include "framework/ui/text_localization_proxy.h"
#include "framework/ui/timer_text_mesh.h"
#include "framework/ui/toggle_switch.h"
#include "test_support/screen_services.h"

namespace vantrel {
namespace {

class WidgetsTest : public AnimationFixture {
protected:
    WidgetsTest() {
        for (const ComponentRegistry::Fill fill : {AddRenderComponents, AddUiComponents, AddTextComponents,
                                                   AddAnimationComponents, AddFrameworkUiComponents}) {
            _classes.Add(fill);
        }
    }
    SceneObject& Build(std::string_view text) {
        Value view;
        EXPECT_TRUE(FromJson(text, view));
        return _views.Build(scene, view, nullptr, "test");
    }
    std::string Calls() { return std::exchange(calls, {}); }

private:
    ComponentRegistry _classes;
    ViewFiles _views{assets, _classes};
};

TEST_F(WidgetsTest, AViewMovesUntilTheSlowestOfItsTransitionsEnds) {
    auto& view =
        *Build(R"({"BaseView": {"_subTransitions": ["part"]}, "FadeTransition": {"_animateTime": 0.5},
                            "children": [{"name": "part", "FadeTransition": {"_animateTime": 1}}]})")
             .Get<BaseView>();
    view.In(Note("in "));
    Step(0.1f, 9);
    EXPECT_EQ(Calls(), "");
    Step(0.1f, 2);
    EXPECT_EQ(Calls(), "in ");
    // Overtaken, a transition calls nobody; the next one begins where it was.
    view.In(Note("overtaken "));
    Step(0.1f, 3);
    view.Out([&] { calls += view.Object().IsActiveSelf() ? "seen " : "out "; });
    EXPECT_LT(view.Object().Get<CanvasGroup>()->Alpha(), 0.9f);
    Step(0.1f, 12);
    EXPECT_EQ(Calls(), "out ");
    view.In(Note("ended "));
    Step(0.1f);
    view.DestroyView();
    view.DestroyView();
    EXPECT_EQ(Calls(), "ended ");
    view.Out(Note("at once "));
    EXPECT_EQ(Calls(), "at once ");
    Step(0.1f, 12);
    EXPECT_EQ(Calls(), "");
}

TEST_F(WidgetsTest, ATransitionThatIsNamedTwiceMovesOnce) {
    auto& view =
        *Build(R"({"BaseView": {"_subTransitions": ["."]}, "FadeTransition": {"_animateTime": 0.5}})")
             .Get<BaseView>();
    view.In(Note("in "));
    Step(0.1f, 7);
    EXPECT_EQ(Calls(), "in ");
}

TEST_F(WidgetsTest, ATransitionThatSomebodyElseEndsIsOver) {
    auto& view = *Build(R"({"BaseView": {}, "FadeTransition": {"_animateTime": 0.5}})").Get<BaseView>();
    for (const TransitionType type : {TransitionType::In, TransitionType::Out}) {
        view.StartTransition(type, Note("over "));
        Step(0.1f);
        tweens.KillTarget(*view.Object().Get<CanvasGroup>());
        Step(0.1f, 8);
        EXPECT_EQ(Calls(), "over ");
        EXPECT_EQ(view.Object().IsActiveSelf(), type == TransitionType::In);
        EXPECT_EQ(view.Object().Get<CanvasGroup>()->IsInteractable(), type == TransitionType::In);
    }
    view.In();
    Step(0.1f, 8);
    view.Out(Note("late "));
    Step(0.1f);
    tweens.KillTarget(*view.Object().Get<CanvasGroup>());
    view.In(Note("in "));  // in the same frame: what was ended has no more to say
    Step(0.1f, 8);
    EXPECT_EQ(Calls(), "in ");
    EXPECT_TRUE(view.Object().IsActiveSelf());
}

TEST_F(WidgetsTest, AnAnimatorThatNobodySeesHoldsNothingUp) {
    auto& object = Build(R"({"BaseView": {}, "Animator": {}, "AnimatorTransition": {}})");
    auto& view = *object.Get<BaseView>();
    view.In(Note("in "));
    EXPECT_EQ(Calls(), "");
    Step(0.1f, 2);
    EXPECT_EQ(Calls(), "in ");
    view.Out(Note("out "));
    object.SetActive(false);
    EXPECT_EQ(Calls(), "out ");
    view.In(Note("in "));
    EXPECT_EQ(Calls(), "in ");
    object.SetActive(true);
    Step(0.1f, 2);
    EXPECT_EQ(Calls(), "");
}

TEST_F(WidgetsTest, ScalesAreRelativeToTheFirstOne) {
    auto& object = Build(R"({"scale": 2, "ScaleTransition": {"_animateTime": 0.3, "_outTime": 0.1,
                                                             "_startScale": [0.5, 0.5]}})");
    auto& transition = *object.Get<Transition>();
    for (int round = 0; round < 2; ++round) {
        transition.In({});
        EXPECT_EQ(object.LocalScale(), (Vec2{1, 1}));
        Step(0.1f, 4);
        EXPECT_EQ(object.LocalScale(), (Vec2{2, 2}));
        transition.Out({});
        Step(0.1f, 2);
        EXPECT_EQ(object.LocalScale(), (Vec2{1, 1}));
    }
}

TEST_F(WidgetsTest, AViewShowsOneOfItsStates) {
    auto& object =
        Build(R"({"BaseView": {"_viewStates": ["a", "b"]}, "children": [{"name": "a"}, {"name": "b"}]})");
    auto& view = *object.Get<BaseView>();
    const auto seen = [&] {
        std::string names;
        for (const auto& child : object.Children()) names += child->IsActive() ? child->Name() : "";
        return names;
    };
    std::string results;
    const Done note = [&](const Result& result) { results += result.Success() ? seen() : "-"; };
    for (int i = 0; i < 3; ++i) view.MoveToNextState(note);
    view.SetState(0, note);
    view.SetState(-1, note);
    EXPECT_EQ(results, "ab-a-");
    EXPECT_EQ(seen(), "a");
}

TEST_F(WidgetsTest, ATextThatIsNotTranslatedStaysUntilItGetsAKey) {
    auto& text = *Build(R"({"ExtendedText": {"_text": "Aiko", "_localizationKey": "Name",
                                             "_disableLocalization": true}})")
                      .Get<ExtendedText>();
    EXPECT_EQ(text.Text(), "Aiko");
    text.Translate("Player");
    EXPECT_EQ(text.Text(), "Player");
}

TEST(LocalizedTextTest, TakesValuesByNameOrByNumber) {
    ScreenServices game{{{"Sign", R"({"children": [{"name": "a", "ExtendedText": {}},
                                                   {"name": "b", "Label": {}, "TextLocalizationProxy": {}}]})"}}};
    game.assets.data["config/Common/LocalizationConfig"] = "{}";
    game.services.Inject<LocalizationService>(std::make_shared<LocalizationService>(game.preferences));
    const auto& labels = game.views.Create(game.scene, "Sign", nullptr)->Children();
    const auto check = [](auto& text, const Label& label) {
        text.Translate("{who} waters the {what}",
                       std::vector{Variable{"who", "Hana"}, Variable{"what", "moss"}});
        EXPECT_EQ(label.Text(), "Hana waters the moss");
        text.Translate("{0} of {1}", {std::to_string(3), std::to_string(10)});
        EXPECT_EQ(label.Text(), "3 of 10");
    };
    check(*labels[0]->Get<ExtendedText>(), *labels[0]->Get<Label>());
    check(*labels[1]->Get<TextLocalizationProxy>(), *labels[1]->Get<Label>());
}

TEST_F(WidgetsTest, ASwitchTurnsWithEitherButton) {
    auto& object = Build(R"({"ToggleSwitch": {"_isOnGO": "on", "_isOffGO": "off", "_isOn": true},
                             "children": [{"name": "on", "ExtendedButton": {}}, {"name": "off", "ExtendedButton": {}}]})");
    auto& toggle = *object.Get<ToggleSwitch>();
    const Subscription changes =
        toggle.OnValueChanged.Add([&](bool isOn) { calls += isOn ? "on " : "off "; });
    const auto click = [&] {
        for (const auto& child : object.Children()) {
            if (child->IsActive()) return child->Get<ExtendedButton>()->OnPointerClick({});
        }
    };
    click();
    EXPECT_FALSE(toggle.IsOn());
    click();
    toggle.SetIsOn(true);
    EXPECT_EQ(Calls(), "off on on ");
    object.SetActive(false);
    object.SetActive(true);
    click();
    EXPECT_EQ(Calls(), "off ");  // it has not subscribed twice

    auto& silent = *Build(R"({"ToggleSwitch": {"_isOnGO": "on", "_isOffGO": "off", "_fireEvents": false},
                              "children": [{"name": "on", "ExtendedButton": {}}, {"name": "off", "ExtendedButton": {}}]})")
                        .Get<ToggleSwitch>();
    const Subscription silentChanges = silent.OnValueChanged.Add([&](bool) { calls += "told "; });
    silent.SetIsOn(true);
    EXPECT_TRUE(silent.IsOn());
    EXPECT_EQ(Calls(), "");
}

TEST_F(WidgetsTest, APriceThatHasJustAppearedCanNotBePaid) {
    SceneObject& button =
        Build(R"({"MistapGuard": {"_price": "price"}, "children": [{"name": "price", "active": false}]})");
    const auto& guard = *button.Get<MistapGuard>();
    Step(0.1f, 10);
    EXPECT_FALSE(guard.IsDeaf()) << "it is free";
    button.Find("price")->SetActive(true);
    Step(0.1f, 5);
    EXPECT_TRUE(guard.IsDeaf());
    Step(0.1f, 2);
    EXPECT_FALSE(guard.IsDeaf());
}

TEST_F(WidgetsTest, ABarCountsWholePercents) {
    auto& object =
        Build(R"({"Label": {}, "Image": {}, "ImageProgressView": {"_image": ".", "_progressTxt": "."}})");
    for (const auto& [current, maximum, text] : {std::tuple(3.0f, 10.0f, " 30% "),
                                                 {53.0f, 100.0f, " 53% "},
                                                 {2.0f, 3.0f, " 66% "},
                                                 {1.0f, 0.0f, " 0% "}}) {
        object.Get<ImageProgressView>()->SetProgress(current, maximum);
        EXPECT_EQ(object.Get<Label>()->Text(), text);
    }
}

TEST_F(WidgetsTest, APoolHandsOutWhatHasRestedLongest) {
    auto& item = object.AddChild("item");
    auto& parent = scene.Create("parent");
    {
        Pool<BaseView> pool(item.Add<BaseView>(), parent, 2);
        BaseView &a = pool.GetNext(), &b = pool.GetNext(), &c = pool.GetNext();
        for (const BaseView* one : {&a, &b, &c}) EXPECT_TRUE(one->IsActive());
        pool.Return(b);
        pool.Return(a);
        EXPECT_FALSE(b.IsActive());
        EXPECT_EQ(&pool.GetNext(), &b);
        a.Object().Destroy();  // gone with its screen
        EXPECT_NE(&pool.GetNext(), &a);
        pool.Return(b);
    }
    EXPECT_EQ(parent.Children().size(), 2u);  // those in use are left
    EXPECT_FALSE(item.IsActive());
}

TEST(TimerFormatterTest, WritesCountdowns) {
    constexpr int64_t Day = 86400, Hour = 3600;
    struct Case {
        int64_t seconds;
        const char *plain, *suffixed, *trimmed;
    };
    const Case cases[] = {
        {-5, "00:00:00", "00h:00m:00s", "00s"},
        {0, "00:00:00", "00h:00m:00s", "00s"},
        {45, "00:00:45", "00h:00m:45s", "45s"},
        {60, "00:01:00", "00h:01m:00s", "01m:00s"},
        {65, "00:01:05", "00h:01m:05s", "01m:05s"},
        {Hour, "01:00:00", "01h:00m:00s", "01h:00m:00s"},
        {Hour + 123, "01:02:03", "01h:02m:03s", "01h:02m:03s"},
        {Day, "1 00:00", "1d 00h:00m", "1d 00m"},
        {2 * Day + 3 * Hour + 245, "2 03:04", "2d 03h:04m", "2d 03h:04m"},
        {5 * Day + 3 * Hour, "5d 03:00", "5d 03h:00m", "5d "},
    };
    TimerFormatter plain, suffixed, trimmed;
    suffixed.UseSuffix = trimmed.UseSuffix = trimmed.AutoTrim = true;
    for (const Case& c : cases) {
        EXPECT_EQ(plain.FormatTime(c.seconds), c.plain);
        EXPECT_EQ(suffixed.FormatTime(c.seconds), c.suffixed);
        EXPECT_EQ(trimmed.FormatTime(c.seconds), c.trimmed);
    }
    plain.PreferredUnitsAmount = 4;
    EXPECT_EQ(plain.FormatTime(45), "0 00:00:45");
    trimmed.PreferredUnitsAmount = 1;
    trimmed.HrsTrim = trimmed.EditSuffixSize = true;
    EXPECT_EQ(trimmed.FormatTime(2 * Hour), "2<size=80%>h</size>");
    trimmed.EditSuffixSize = false;
    trimmed.UseCustomSuffix = true;
    trimmed.DelimiterDays = " T";
    trimmed.DelimiterHours = " Std.";
    EXPECT_EQ(trimmed.FormatTime(2 * Hour), "2 Std.");
    EXPECT_EQ(trimmed.FormatTime(3 * Day), "3 T");
    trimmed.PreferredUnitsAmount = 3;
    trimmed.DelimiterHours.clear();
    EXPECT_EQ(trimmed.FormatTime(Day + 360), "1 T 0:06") << "six minutes, not hours";
    TimerFormatter simple;
    simple.UseSimpleFormat = simple.UseSeperateFormats = true;
    simple.PrimaryTextFormater = "{2}:{3}";
    simple.SecondaryTextFormater = "{0} days";
    simple.AboveHoursSepration = 24;
    simple.NumberOfDigitsPrimary = 2;
    simple.GeneralPrefixText = "in ";
    EXPECT_EQ(simple.FormatTime(65), "in 01:05");
    EXPECT_EQ(simple.FormatTime(3 * Day), "in 3 days");
}

TEST_F(WidgetsTest, ACountdownShowsEverySecondAndEndsOnce) {
    CoreServices core;
    auto& object =
        Build(R"({"Label": {}, "TimerTextMesh": {"_timerFormatter": {"PreferredUnitsAmount": 1}}})");
    auto& timer = *object.Get<TimerTextMesh>();
    int ticks = 0;
    const Subscription seconds = core.timers.OnPerSecondUpdateRealtime.Add([&](float) { ++ticks; });
    const auto watch = [&](int count) {
        std::string texts = object.Get<Label>()->Text();
        ticks = 0;
        while (ticks < count) {
            core.Step(1 / 60.5f);  // frames never meet a second exactly
            const std::string& text = object.Get<Label>()->Text();
            if (!texts.ends_with(text)) texts += text;
        }
        return texts;
    };
    timer.SetTime(4, Note("end "));
    EXPECT_EQ(watch(5), "0403020100");
    EXPECT_EQ(Calls(), "end ");
    timer.SetTime(2, Note("silenced "));
    // One that is over already gives way to the next within the call.
    timer.SetTime(0, [&] { timer.SetTime(3, Note("next ")); });
    EXPECT_EQ(watch(1), "0302");
    timer.StopTime();
    EXPECT_EQ(watch(3), "02");
    timer.SetTime(1'000'000'000'000'000);
    EXPECT_EQ(object.Get<Label>()->Text(), "∞") << "there is no end";
    timer.SetTime(0, [&] { timer.SetTime(3, Note("never ")); });
    object.Destroy();
    core.Step(4);  // its time is up in the frame in which it goes
    scene.EndFrame();
    auto& asleep = Build(R"({"active": false, "Label": {}, "TimerTextMesh": {}})");
    asleep.Get<TimerTextMesh>()->SetTime(3, Note("never "));
    asleep.Destroy();
    scene.EndFrame();
    for (int i = 0; i < 5; ++i) core.Step(1);
    EXPECT_EQ(Calls(), "");
    core.services.DisposeAllServices();
}

}  // namespace
}  // namespace vantrel

#include <gtest/gtest.h>

#include "engine/audio/mixer.h"
#include "engine/audio/score.h"
#include "engine/ui/canvas.h"
#include "framework/core/debugger.h"
#include "framework/flow/action_service.h"
#include "framework/overlays/components.h"
#include "framework/overlays/ui_blocker.h"
#include "framework/platform/sound_service.h"
#include "framework/popups/action_button.h"
#include "framework/popups/components.h"
#include "framework/popups/popup_controller.h"
#include "framework/popups/popup_service.h"
#include "test_support/log_recorder.h"
#include "test_support/screen_services.h"

namespace vantrel {
namespace {

class NoteView : public BasePopupView {
    BOOST_DESCRIBE_CLASS(NoteView, (BasePopupView), (), (), ())
};

class NotePopup : public BasePopupController<NoteView> {
public:
    explicit NotePopup(std::string name, std::string file = "Note") : name(std::move(name)) {
        DefaultAssetName = std::move(file);
    }
    const std::string name;

protected:
    void OnViewLoaded() override {}
};

class PopupsTest : public testing::Test {
protected:
    PopupsTest() {
        game.assets.data["config/Common/PopupServiceConfig"] = "{}";
        game.services.Inject<BackHandleService>(std::make_shared<BackHandleService>(game.input));
        popups = &game.services.Inject<PopupService>(std::make_shared<PopupService>());
        game.Frames(1);
        _subscriptions.push_back(popups->OnPopupShown.Add(
            [this](PopupControllerCore& popup) { calls += "+" + static_cast<NotePopup&>(popup).name; }));
        _subscriptions.push_back(popups->OnPopupClosed.Add(
            [this](PopupControllerCore& popup) { calls += "-" + static_cast<NotePopup&>(popup).name; }));
        EnterState({.StateId = 1});
    }

    void EnterState(PopupRules rules) {
        popups->SetCurrentState(rules);
        popups->OnStateChange();
    }
    std::shared_ptr<NotePopup> Show(const std::string& name,
                                    PopupDisplayMode mode = PopupDisplayMode::Regular,
                                    PopupOptions options = {}, const std::string& file = "Note") {
        auto popup = game.Factory().Create<NotePopup>(name, file);
        popups->Show(popup, mode, Note(shown), std::make_shared<PopupOptions>(std::move(options)));
        return popup;
    }
    static Done Note(std::string& results) {
        return [&results](const Result& result) { results += result.Success() ? "y" : "n"; };
    }
    void Tap(Vec2 place) {
        game.input.PointerDown(game.scene, place * Canvas::WorldPerUnit);
        game.input.PointerUp(game.scene, place * Canvas::WorldPerUnit);
    }
    /// Long enough for every popup to come or go.
    void Wait() { game.Seconds(1); }
    std::string Calls() { return std::exchange(calls, {}); }
    static int Order(const NotePopup& popup) { return popup.View()->Object().Get<Canvas>()->Order(); }

    std::string calls, shown, closed;
    ScreenServices game{
        {{"Note", R"({"at": "center", "size": [400, 300], "Canvas": {}, "NoteView": {},
                                       "ScaleTransition": {"_animateTime": 0.3}})"},
         {"Offer", R"({"at": "center", "size": [400, 300], "Canvas": {}, "NoteView": {}, "Button": {},
                                       "ScaleTransition": {"_animateTime": 0.3}})"},
         {"Quick", R"({"at": "center", "size": [400, 300], "Canvas": {}, "NoteView": {}, "Button": {},
                                       "ScaleTransition": {"_animateTime": 0.1}})"},
         {"Bell",
          R"({"at": "center", "size": [90, 90], "Canvas": {"_layer": "System"}, "TouchArea": {}, "Button": {}})"},
         {"Letter",
          R"({"BaseView": {"_enableContext": true, "_viewStates": ["first", "second"]}, "children": [
            {"name": "first"}, {"name": "second"},
            {"name": "title", "Label": {}, "TextContextField": {"_key": "title"}},
            {"name": "copy", "Label": {}, "TextContextField": {"_key": "copy"}},
            {"name": "answer", "size": [9, 9], "TouchArea": {}, "ActionButton": {}, "children": [
              {"name": "caption", "Label": {}}], "ActionButtonContextField": {"_key": "answer"}},
            {"name": "once", "size": [9, 9], "TouchArea": {}, "ActionButton": {
              "_actionType": "Greet", "_stringArgument": "1", "_deactivateOnClick": true}}]})"},
         {"Choice", R"({"Canvas": {}, "NoteView": {}, "children": [
            {"name": "before", "size": [9, 9], "TouchArea": {}, "ActionButton": {
              "_actionType": "Greet", "_stringArgument": "1", "_automaticClose": "Before"}},
            {"name": "after", "size": [9, 9], "TouchArea": {}, "ActionButton": {
              "_actionType": "Greet", "_stringArgument": "2", "_automaticClose": "After"}}]})"},
         {"WrongKind", R"({"Canvas": {}, "BasePopupView": {}})"},
         {"Broken", "{"},
         {"PopupUiBlocker",
          R"({"at": "fill", "Canvas": {}, "CanvasGroup": {}, "FadeTransition": {
                                                  "_animateTime": 0.2, "_curveIn": {"_keys": [[0, 0], [0.5, 0.648], [1, 1]]},
                                                  "_curveOut": {"_keys": [[0, 0], [0.5, 0.352], [1, 1]]}},
                                                "UiBlockerView": {"_closeButton": "shade", "_canvasGroup": ".", "_night": "night"},
                                                "children": [{"name": "night", "active": false}, {"name": "shade", "at": "fill", "TouchArea": {}, "Button": {}}]})"}},
        {AddOverlayComponents, AddPopupComponents,
         [](std::vector<const ComponentClass*>& classes) { classes.push_back(&ClassOf<NoteView>()); }}};
    PopupService* popups;

private:
    Subscriptions _subscriptions;
};

TEST_F(PopupsTest, ComeByModeThenPriorityThenAge) {
    popups->ChangeBlockState(true);
    PopupOptions urgent;
    urgent.Priority = 5;
    Show("a")->Closed = [this] { Show("answer"); };
    Show("b");
    Show("urgent", PopupDisplayMode::Regular, urgent);
    const auto top = Show("top", PopupDisplayMode::OnTopShowPrevious);
    Wait();
    EXPECT_EQ(Calls(), "");
    popups->ChangeBlockState(false);
    Wait();
    EXPECT_EQ(Calls(), "+top");
    EXPECT_EQ(Order(*top), 1005);
    for (const char* next : {"-top+urgent", "-urgent+a", "-a+answer", "-answer+b", "-b"}) {
        popups->CloseCurrent();
        Wait();
        EXPECT_EQ(Calls(), next);
    }
    EXPECT_EQ(shown, "yyyyy");
    EXPECT_FALSE(popups->IsActiveAnyPopup());
}

TEST_F(PopupsTest, ManyPopupsDarkenTheScreenOnce) {
    const auto shades = [this] {
        std::vector<SceneObject*> seen;
        for (const auto& root : game.scene.Roots()) {
            if (root->Get<UiBlockerView>() && root->IsActive()) seen.push_back(root.get());
        }
        return seen;
    };
    const auto below = Show("below");
    Wait();
    const auto first = shades();
    ASSERT_EQ(first.size(), 1u);
    EXPECT_FALSE(first[0]->Find("night")->IsActive());
    const auto over = Show("over", PopupDisplayMode::OnTopShowPrevious);
    Wait();
    ASSERT_EQ(shades().size(), 1u);
    EXPECT_NE(shades(), first);
    EXPECT_TRUE(shades()[0]->Find("night")->IsActive()) << "it hides what the other one says";
    popups->Close(over->Id());
    Wait();
    EXPECT_EQ(shades(), first);
}

TEST_F(PopupsTest, OneBelowStaysOrHidesAndComesBack) {
    const auto below = Show("below");
    Wait();
    const auto over = Show("over", PopupDisplayMode::OnTopShowPrevious);
    Wait();
    EXPECT_EQ(below->State(), PopupState::Shown);
    EXPECT_EQ(Order(*over), 1010);
    const auto instead = Show("instead", PopupDisplayMode::OnTopHidePrevious);
    Wait();
    EXPECT_EQ(over->State(), PopupState::Hidden);
    EXPECT_EQ(instead->State(), PopupState::Shown);
    EXPECT_EQ(Calls(), "+below+over+instead");
    // Asked to close under others, it goes but ends only after them.
    popups->Close(below->Id(), PopupCloseCommand::Close, false, Note(closed));
    Wait();
    EXPECT_EQ(below->State(), PopupState::Hidden);
    EXPECT_EQ(closed, "");
    popups->Close(instead->Id());
    Wait();
    EXPECT_EQ(over->State(), PopupState::Shown);
    EXPECT_EQ(over->ShownTimes(), 2);
    popups->Close(over->Id());
    Wait();
    EXPECT_EQ(Calls(), "-instead-over-below");
    EXPECT_EQ(closed, "y");
}

TEST_F(PopupsTest, TellsOnceThatNoneIsLeft) {
    int ends = 0;
    const Subscription none = popups->OnNoMorePopupsToShow.Add([&] { ++ends; });
    for (const char* view : {"Note", "Choice"}) {  // the second one goes without a motion
        const auto popup = Show("a", PopupDisplayMode::Regular, {}, view);
        Wait();
        popups->Close(popup->Id());
        Wait();
        EXPECT_EQ(std::exchange(ends, 0), 1) << view;
    }
    popups->ChangeBlockState(true);
    popups->Close(Show("b")->Id());
    EXPECT_EQ(ends, 1) << "it never came";
}

TEST_F(PopupsTest, APopupThatMadeRoomComesBackIfTheNextOneIsClosedFirst) {
    PopupOptions kept;
    kept.CloseReaction = PopupCloseReaction::None;
    for (const PopupCloseCommand command : {PopupCloseCommand::Close, PopupCloseCommand::CloseIfActive}) {
        const auto below = Show("below");
        Wait();
        const auto next = Show("next", PopupDisplayMode::OnTopHidePrevious, kept);
        popups->Close(next->Id(), command);  // before there is room for it
        Wait();
        EXPECT_EQ(below->State(), PopupState::Shown);
        popups->Close(below->Id());
        Wait();
    }
    EXPECT_EQ(Calls(), "+below-next-below+below-below");
}

TEST_F(PopupsTest, TwoQuickTapsOpenOnePopup) {
    std::string wanted;
    const Subscription rings =
        game.views.Create(game.scene, "Bell", nullptr)->Get<Button>()->AddListener([&] {
            for (const char name : wanted) {
                auto popup = game.Factory().Create<NotePopup>(std::string(1, name));
                popup->Closed = [this, name] { closed += name; };
                popups->Show(popup, PopupDisplayMode::Regular, Note(shown));
            }
        });
    const auto ring = [&](const std::string& names) {
        wanted = names;
        Tap({});
    };
    popups->ChangeBlockState(true);
    ring("ab");  // all that comes of one tap
    ring("c");   // while they are on their way
    Show("d");   // nobody's tap
    EXPECT_EQ(shown, "n");
    popups->ChangeBlockState(false);
    Wait();
    EXPECT_EQ(Calls(), "+a");
    for (const char* next : {"-a+b", "-b+d", "-d+e", "-e"}) {
        if (std::string_view(next) == "-d+e") ring("e");  // while its like is open
        popups->CloseCurrent();
        Wait();
        EXPECT_EQ(Calls(), next);
    }
    EXPECT_EQ(closed, "abce");
}

TEST_F(PopupsTest, SomeComeOnceHoweverOftenTheyAreAskedFor) {
    const auto ask = [this](const std::string& name) {
        auto popup = game.Factory().Create<NotePopup>(name);
        popup->ComesOnce = true;
        popup->Closed = [this, name] { closed += name; };
        popups->Show(popup, PopupDisplayMode::Regular, Note(shown));
    };
    ask("a");
    Wait();
    ask("b");  // while it is open
    popups->CloseCurrent();
    EXPECT_EQ(closed, "");
    ask("new");  // while it goes
    Wait();
    EXPECT_EQ(Calls(), "+a-a+new");
    EXPECT_EQ(closed, "ab");
    EXPECT_EQ(shown, "yny");
}

TEST_F(PopupsTest, ClosedWhileItComesIn) {
    int ends = 0;
    const auto popup = Show("a");
    const Subscription onClose = popup->OnClose.Add([&](PopupControllerCore&) { ++ends; });
    popup->Closed = [&] { ++ends; };
    game.Frames(3);
    ASSERT_EQ(popup->State(), PopupState::ShowTransition);
    popups->Close(popup->Id(), PopupCloseCommand::Close, false, Note(closed));
    popups->Close(popup->Id(), PopupCloseCommand::Close, false, Note(closed));
    EXPECT_EQ(popup->State(), PopupState::ShowTransition);
    game.Seconds(0.4f);
    EXPECT_EQ(popup->State(), PopupState::HideTransition);
    EXPECT_EQ(closed, "");
    Wait();
    EXPECT_EQ(Calls(), "+a-a");
    EXPECT_EQ(shown + closed, "yyy");
    EXPECT_EQ(ends, 2);
    EXPECT_TRUE(std::ranges::none_of(game.scene.Roots(), [](const auto& root) { return root->IsActive(); }))
        << "its blocker has gone too";
}

TEST_F(PopupsTest, OneThatIsTakenBackLeavesTheOthersTheirTurn) {
    auto& stage = game.services.Inject<StageService>(std::make_shared<StageService>(game.input));
    for (const bool isFirst : {true, false}) {
        StageTurn show;
        show.Ask(stage, StageRole::Show, [] {});
        const auto first = Show("a"), second = Show("b");
        popups->Close((isFirst ? first : second)->Id());
        show.End();
        Wait();
        popups->Close((isFirst ? second : first)->Id());
        Wait();
    }
    EXPECT_EQ(Calls(), "-a+b-b-b+a-a");
    EXPECT_TRUE(stage.IsFree());
}

TEST_F(PopupsTest, APopupsSuccessorComesBeforeAShowThatWaits) {
    auto& stage = game.services.Inject<StageService>(std::make_shared<StageService>(game.input));
    const auto menu = Show("menu");
    menu->Closed = [this] { Show("chosen"); };
    Wait();
    bool isShowOn = false;
    StageTurn show;
    show.Ask(stage, StageRole::Show, [&] { isShowOn = true; });
    popups->Close(menu->Id());
    Wait();
    EXPECT_EQ(Calls(), "+menu-menu+chosen");
    EXPECT_FALSE(isShowOn);
    popups->CloseCurrent();
    Wait();
    EXPECT_TRUE(isShowOn);
}

TEST_F(PopupsTest, CloseAllKeepsWhatWantsToBeKept) {
    PopupOptions kept;
    kept.CloseReaction = PopupCloseReaction::None;
    Show("a");
    Wait();
    Show("b", PopupDisplayMode::OnTopShowPrevious);
    Wait();
    Show("waiting");
    Show("kept", PopupDisplayMode::Regular, kept);
    EXPECT_EQ(Calls(), "+a+b");
    popups->CloseAllPopups(PopupCloseCommand::CloseIfActive, Note(closed));
    Show("refused");
    EXPECT_EQ(Calls(), "-waiting-refused");
    Wait();
    EXPECT_EQ(Calls(), "-b-a");
    EXPECT_EQ(closed, "y");
    EXPECT_EQ(shown, "yynn");
    EnterState({.StateId = 2});
    Wait();
    EXPECT_EQ(Calls(), "+kept");
    popups->CloseAllPopups(PopupCloseCommand::Close, Note(closed));
    Wait();
    popups->CloseAllPopups(PopupCloseCommand::Close, Note(closed));  // nothing to wait for
    EXPECT_EQ(closed, "yyy");
}

TEST_F(PopupsTest, CloseAllFindsTheTopHidden) {
    Show("a");
    Wait();
    Show("b", PopupDisplayMode::OnTopShowPrevious);
    Wait();
    PopupOptions kept;
    kept.CloseReaction = PopupCloseReaction::None;
    Show("c", PopupDisplayMode::OnTopHidePrevious, kept);
    popups->ChangeBlockState(true);  // b makes room, but nobody may take it
    Wait();
    popups->CloseAllPopups(PopupCloseCommand::CloseIfActive, Note(closed));
    Wait();
    EXPECT_EQ(closed, "y");
    EXPECT_EQ(Calls(), "+a+b-b-a");
}

TEST_F(PopupsTest, ATapBesideItAndTheBackKeyCloseItWhereTheyMay) {
    for (const bool mayClose : {false, true}) {
        for (const bool isKey : {false, true}) {
            SCOPED_TRACE(testing::Message() << "allowed " << mayClose << ", key " << isKey);
            PopupOptions options;
            (isKey ? options.AllowedClosingByHotkey : options.CloseOnBlockerClick) = mayClose;
            Show("below");
            Wait();
            const auto popup = Show("a", PopupDisplayMode::OnTopShowPrevious, options);
            Wait();
            Calls();
            if (isKey) {
                game.input.BackPressed();
            } else {
                Tap({0, 700});
            }
            Wait();
            // What a popup refuses goes on to the one below, which lets it pass.
            EXPECT_EQ(Calls(), mayClose ? "-a" : "");
            popups->CloseAllPopups(PopupCloseCommand::Close);
            Wait();
        }
    }
}

TEST_F(PopupsTest, TheBackKeyCanBeSwitchedOff) {
    struct Listener : IBackHandleFeatureListener {
        BackHandleResult OnBackButtonPressed() override {
            ++presses;
            return BackHandleResult::Handled;
        }
        int presses = 0;
    };
    for (const auto& [config, presses] : {std::pair(R"({})", 1),
                                          {R"({"IsEnabled": false})", 0},
                                          {R"({"KillSwitch": true})", 0},
                                          {R"({"AllowedPlatforms": ["iOS"]})", 0},
                                          {R"({"AllowedPlatforms": ["iOS", "Unknown"]})", 1}}) {
        SCOPED_TRACE(config);
        CoreServices core;
        core.assets.data["config/production/BackHandleServiceConfig"] = config;
        auto& back = core.services.Inject<BackHandleService>(std::make_shared<BackHandleService>(game.input));
        Listener listener;
        back.Register(listener, BackHandlePriority::Popup);
        game.input.BackPressed();
        core.Step(0.1f);
        game.input.StartFrame();
        EXPECT_EQ(listener.presses, presses);
        core.services.DisposeAllServices();
    }
}

TEST_F(PopupsTest, TakesTouchesFromItsFirstMomentsUntilItLeaves) {
    const auto popup = Show("offer", PopupDisplayMode::Regular, {}, "Offer");
    EXPECT_EQ(popup->OnBackButtonPressed(), BackHandleResult::Handled) << "there is nothing to see yet";
    game.Frames(4);
    ASSERT_EQ(popup->State(), PopupState::ShowTransition);
    int paid = 0;
    const Subscription clicks = popup->View()->Object().Get<Button>()->AddListener([&] {
        ++paid;
        popup->View()->Close();
    });
    Tap({0, 700});
    Tap({});
    popup->OnBackButtonPressed();
    Wait();
    EXPECT_EQ(paid, 0) << "the second of two quick taps was meant for what was there before";
    EXPECT_EQ(popup->State(), PopupState::Shown);

    for (int i = 0; i < 5; ++i) {
        Tap({});
        game.Frames(3);
    }
    Wait();
    EXPECT_EQ(paid, 1);
    EXPECT_EQ(Calls(), "+offer-offer");
}

TEST_F(PopupsTest, ABusyFingerTouchesNothingThatComesToLight) {
    int rings = 0;
    const Subscription bell =
        game.views.Create(game.scene, "Bell", nullptr)->Get<Button>()->AddListener([&] { ++rings; });
    game.scene.Roots()[0]->Get<Canvas>()->SetSorting(SortingLayer::UI_Screen, 0);
    PopupOptions options;
    for (const float seconds : {0.1f, 0.15f, 0.2f, 0.25f, 0.3f, 0.45f}) {
        SCOPED_TRACE(seconds);
        options.CreateBlocker = !options.CreateBlocker;  // also where it fills the screen by itself
        const auto popup = Show("menu", PopupDisplayMode::Regular, options, "Quick");
        game.Seconds(0.25f);
        const Subscription button =
            popup->PopupView()->Object().Get<Button>()->AddListener([&] { popups->Close(popup->Id()); });
        Tap({});
        EXPECT_EQ(popup->Intention(), PopupIntention::Show) << "it has only just come";
        Wait();
        Tap({});
        game.Seconds(seconds);
        Tap({});
        EXPECT_EQ(rings, seconds > 0.4f ? 1 : 0);
        Wait();
    }
}

TEST_F(PopupsTest, APopupOnItsWayOutLetsTouchesThrough) {
    int rings = 0;
    const Subscription bell =
        game.views.Create(game.scene, "Bell", nullptr)->Get<Button>()->AddListener([&] { ++rings; });
    const auto popup = Show("news");
    Wait();
    popups->Close(popup->Id());
    game.Seconds(0.1f);
    Tap({});
    EXPECT_EQ(rings, 1);
}

TEST_F(PopupsTest, TheScreenStaysDarkUntilTheLastHasGone) {
    const auto darkness = [this] {
        float sum = 0;
        for (const auto& root : game.scene.Roots()) {
            if (root->IsActive() && root->Get<UiBlockerView>()) sum += root->Get<CanvasGroup>()->Alpha();
        }
        return sum;
    };
    const auto first = Show("first"), second = Show("second");
    Wait();
    popups->Close(first->Id());
    for (int frame = 0; frame < 60; ++frame) {
        game.Frames(1);
        EXPECT_EQ(darkness(), 1) << frame;
    }
    Show("question", PopupDisplayMode::OnTopHidePrevious);
    for (int frame = 0; frame < 60; ++frame) {
        game.Frames(1);
        EXPECT_EQ(darkness(), 1) << frame;
    }
    popups->CloseCurrent();
    Wait();
    EXPECT_EQ(darkness(), 1);
    popups->Close(second->Id());
    Wait();
    EXPECT_EQ(darkness(), 0);
    PopupOptions bright;
    bright.CreateBlocker = false;
    const auto third = Show("third");
    Show("bright", PopupDisplayMode::Regular, bright);
    Wait();
    popups->Close(third->Id());
    Wait();
    EXPECT_EQ(darkness(), 0);
    popups->CloseCurrent();
    Wait();
    // Somebody buys, and both windows make way for the goods.
    for (const auto mode : {PopupDisplayMode::OnTopShowPrevious, PopupDisplayMode::Regular}) {
        const auto offer = Show("offer");
        Wait();
        const auto payment = Show("payment", PopupDisplayMode::OnTopShowPrevious);
        Wait();
        payment->Closed = [&] {
            Show("goods", mode);
            popups->Close(offer->Id());
        };
        popups->Close(payment->Id());
        for (int frame = 0; frame < 60; ++frame) {
            game.Frames(1);
            EXPECT_GE(darkness(), 1) << frame;
        }
        popups->CloseCurrent();
        Wait();
    }
    // The lower one is closed first, and the upper one then.
    const auto lower = Show("lower");
    Wait();
    const auto upper = Show("upper", PopupDisplayMode::OnTopShowPrevious);
    Wait();
    Show("next");
    popups->Close(lower->Id());
    Wait();
    popups->Close(upper->Id());
    for (int frame = 0; frame < 60; ++frame) {
        game.Frames(1);
        EXPECT_GE(darkness(), 1) << frame;
    }
}

TEST_F(PopupsTest, APopupIsInTheDarkAgainAsSoonAsAnAlertHasGone) {
    const auto news = Show("news");
    Wait();
    const auto alert = UiBlockerController::CreateUiBlocker(game.Factory(), SortingLayer::System, 1, false);
    Wait();
    const CanvasGroup* shade = UiBlockerView::SeenShade(game.scene);
    EXPECT_EQ(shade, alert->View()->_canvasGroup.Get());
    alert->Dispose();
    for (int frame = 0; frame < 3; ++frame) {
        shade = UiBlockerView::SeenShade(game.scene);
        ASSERT_TRUE(shade);
        EXPECT_TRUE(shade->Object().IsActive());
        EXPECT_EQ(shade->Alpha(), 1) << frame;
        game.Frames(1);
    }
}

TEST_F(PopupsTest, AClosedQuestionLeavesNoShade) {
    for (const bool isAlone : {true, false}) {
        const auto offer = isAlone ? nullptr : Show("offer");
        Wait();
        const auto question = Show("question", PopupDisplayMode::OnTopShowPrevious);
        bool isOver = false;
        question->Closed = [&] { isOver = true; };
        Wait();
        popups->Close(question->Id());
        Wait();
        EXPECT_TRUE(isOver);
        const auto shades = std::ranges::count_if(game.scene.Roots(), [](const auto& root) {
            return root->IsActive() && root->template Get<UiBlockerView>();
        });
        EXPECT_EQ(shades, isAlone ? 0 : 1);
    }
}

TEST_F(PopupsTest, IsSeenOnceItStandsThere) {
    int seen = 0;
    const auto ask = [&](const std::string& name) {
        auto popup = Show(name);
        popup->Seen = [&] { ++seen; };
        return popup;
    };
    const auto first = ask("a"), second = ask("b");
    Wait();
    EXPECT_EQ(seen, 1);
    popups->CloseAllPopups(PopupCloseCommand::Close);  // the player has left
    Wait();
    EXPECT_EQ(seen, 1);
}

TEST_F(PopupsTest, TheMusicBeforeItComesBackWhenItLeaves) {
    const std::string tune = RenderScore(R"({"tracks":[{"instrument":"flute","notes":"A4:1"}]})", nullptr);
    BundleWriter bundle;
    for (const char* name : {"garden", "fortune"}) bundle.AddData("sounds", name, tune);
    WriteFile(game.folder.path / "sounds", bundle.Finish());
    game.content.Open(game.folder.path / "sounds");
    game.assets.data["config/Common/SoundConfig"] = "{}";
    Mixer mixer(Mixer::Output::Memory);
    auto& sound = game.services.Inject<SoundService>(std::make_shared<SoundService>(mixer, game.preferences));
    sound.LoadAndPlayMusic("garden");
    Wait();
    PopupOptions options;
    options.PopupMusic = "fortune";
    const auto popup = Show("fortune", PopupDisplayMode::Regular, options);
    Wait();
    EXPECT_EQ(sound.WantedMusicClip(), "fortune");
    popups->Close(popup->Id());
    Wait();
    EXPECT_EQ(sound.WantedMusicClip(), "garden");
    game.services.DisposeAllServices();
}

TEST_F(PopupsTest, TheLogTellsHowAPopupWasToCome) {
    const LogRecorder log;
    Debugger::IsEnableLogs = true;
    PopupOptions options;
    options.AllowedStates = {2, 2};
    options.CreateBlocker = false;
    options.Priority = 7;
    options.OverrideSortingLayerName = SortingLayer::System;
    const auto popup = Show("a", PopupDisplayMode::Regular, options);
    popups->Close(popup->Id());
    EXPECT_EQ(log.Count(LogType::Error, "duplicates of states"), 1);
    EXPECT_EQ(
        log.Count(LogType::Log,
                  "PopupOptions:\n_allowedStates.Count: 2 AllowedClosingByHotkey: True "
                  "IsBlockerTransparent: False CloseOnBlockerClick: True CreateBlocker: False Priority: 7 "
                  "CloseReaction: ForceCloseWhenMyState OverrideSortingLayerName: System"),
        1);
}

TEST_F(PopupsTest, SomeWaitForTheirState) {
    bool mayCome = false;
    PopupOptions options;
    options.AllowedStates = {{2, [&] { return mayCome; }}, 3};
    Show("a", PopupDisplayMode::OnTopShowPrevious, options);
    EnterState({.StateId = 2});
    Wait();
    EXPECT_EQ(Calls(), "");
    mayCome = true;
    EnterState({.StateId = 2, .IsBlockingPopups = true});
    Wait();
    EXPECT_EQ(Calls(), "");
    popups->ChangeBlockState(false);
    Wait();
    EXPECT_EQ(Calls(), "+a");
}

TEST_F(PopupsTest, OneThatFailsToLoadMakesWay) {
    for (const char* file : {"Missing", "WrongKind", "Broken"}) {
        SCOPED_TRACE(file);
        const LogRecorder log;
        shown.clear();
        Show("faulty", PopupDisplayMode::Regular, {}, file);
        Show("next");
        Wait();
        EXPECT_EQ(Calls(), "-faulty+next");
        EXPECT_EQ(shown, "ny");
        popups->CloseCurrent();
        Wait();
        EXPECT_EQ(Calls(), "-next");
        EXPECT_TRUE(game.scene.Roots().empty());
    }
}

TEST_F(PopupsTest, ASwitchedOffServiceReportsEachPopupAsClosed) {
    CoreServices core;
    core.assets.data["config/Common/PopupServiceConfig"] = R"({"KillSwitch": true})";
    auto& off = core.services.Inject<PopupService>(std::make_shared<PopupService>());
    off.OnStateChange();
    const auto popup = game.Factory().Create<NotePopup>("a");
    popup->Closed = [this] { closed += "a"; };
    off.Show(popup, PopupDisplayMode::Regular, Note(shown));
    EXPECT_EQ(shown + closed, "na");
}

TEST_F(PopupsTest, NothingFollowsTheEndOfTheGame) {
    const auto popup = Show("a");
    Wait();
    Show("waiting");
    shown.clear();
    popup->Closed = [&] { closed += "!"; };
    popups->Close(popup->Id(), PopupCloseCommand::Close, false, Note(closed));
    popups->Dispose();
    popups->Dispose();
    Wait();
    EXPECT_EQ(shown + closed, "");
    EXPECT_TRUE(game.scene.Roots().empty());
    Show("late");
    EXPECT_EQ(shown, "n");
}

enum class LetterActions { None = 0, Greet = 900 };
BOOST_DESCRIBE_ENUM(LetterActions, None, Greet)

TEST_F(PopupsTest, AViewTakesTextsAndActionsByKey) {
    const LogRecorder log;
    Debugger::IsEnableLogs = true;
    std::string said;
    game.services.Inject<ActionService>(std::make_shared<ActionService>())
        .BindAction<LetterActions, int>(
            LetterActions::Greet, [&said](const int& times, Done) { said += std::to_string(times) + " "; });
    auto& view = *game.Factory().CreateView<BaseView>("Letter");
    const auto text = [&](const char* name) { return view.Object().Find(name)->Get<Label>()->Text(); };
    ContextData letter{{{"title", {"text", "Hello"}},
                        {"copy", {"reference", "title"}},
                        {"answer", {"greet", "7", {}, "Say so"}}},
                       1};
    InjectContext(view, letter);
    EXPECT_EQ(text("title") + ", " + text("copy") + ", " + text("answer/caption"), "Hello, Hello, Say so");
    EXPECT_FALSE(view.Object().Find("first")->IsActive());
    EXPECT_TRUE(view.Object().Find("second")->IsActive());
    game.Frames(1);
    auto& answer = *view.Object().Find("answer")->Get<ActionButton>();
    answer.OnPointerClick({});
    letter.Context["answer"].Value = "often";
    letter.Context["title"].Value = "Still told";
    InjectContext(view, letter);
    EXPECT_EQ(log.Count(LogType::Error, "Failed parsing to argument type"), 1);
    EXPECT_EQ(text("title"), "Still told");
    answer.OnPointerClick({});
    EXPECT_EQ(said, "7 7 ");
    for (int clicks = 0; clicks < 2; ++clicks)
        view.Object().Find("once")->Get<ActionButton>()->OnPointerClick({});
    EXPECT_EQ(said, "7 7 1 ");
}

TEST_F(PopupsTest, AButtonClosesItsPopupBeforeOrAfterItsAction) {
    Done finish;
    game.services.Inject<ActionService>(std::make_shared<ActionService>())
        .BindAction<LetterActions, int>(LetterActions::Greet, [&](const int& times, Done done) {
            calls += " greets " + std::to_string(times);
            finish = std::move(done);
        });
    const auto press = [this](const char* button) {
        const auto choice = Show(button, PopupDisplayMode::Regular, {}, "Choice");
        Wait();
        choice->View()->Object().Find(button)->Get<ActionButton>()->OnPointerClick({});
        Wait();
    };
    press("before");
    EXPECT_EQ(Calls(), "+before greets 1-before");
    press("after");
    const auto other = Show("other", PopupDisplayMode::OnTopShowPrevious);
    Wait();
    EXPECT_EQ(Calls(), "+after greets 2+other");
    Report(finish, Result::Failure("nobody is there"));
    popups->Close(other->Id());
    Wait();
    EXPECT_EQ(Calls(), "-other-after");
}

}  // namespace
}  // namespace vantrel

/*
 * Drives a `ClientFSM` through three small states and checks the order in which they are left,
 * entered and announced. The states and the `OnStateChange` listener write into one shared string,
 * and `Calls()` returns and empties it, so each expectation covers what happened since the last
 * reading. Time passes only through `game.Seconds` and `game.Frames`. The fixture has already
 * entered Login, which is why many tests begin by throwing away what was written so far.
 */
#include <gmock/gmock.h>

#include "framework/controllers/base_view_controller.h"
#include "framework/controllers/loading_screen.h"
#include "framework/core/debugger.h"
#include "framework/overlays/components.h"
#include "framework/overlays/scene_transition_service.h"
#include "framework/popups/components.h"
#include "framework/popups/popup_controller.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "test_support/screen_services.h"

namespace vantrel {
namespace {

// The values double as indices into `states`, which the fixture fills in this order: `states[1]`
// is the lobby.
enum class Place { Login = 0, Lobby = 1, Level = 2 };
// Gives the states their readable names, which turn up in the recorded calls, as in "enterLogin".
BOOST_DESCRIBE_ENUM(Place, Login, Lobby, Level)
enum class Way { ToLobby = 0, ToLevel = 1, ToNowhere = 2, Unknown = 3 };

class PlaceView : public BaseView {
    BOOST_DESCRIBE_CLASS(PlaceView, (BaseView), (), (), ())
};
class PlaceController : public BaseViewController<PlaceView> {
public:
    // Names the entry in the fixture's asset table whose fade of 0.5 seconds sets the length of
    // every way in and out.
    PlaceController() { DefaultAssetName = "Screen"; }

protected:
    void OnViewLoaded() override {}
};

class QuestionPopup : public BasePopupController<BasePopupView> {
public:
    QuestionPopup() { DefaultAssetName = "Question"; }
};

/// A state with one screen, which takes half a second to come and to go.
class PlaceState : public FSMState {
public:
    // All states write into the same string of the fixture, so the order between two states shows
    // as well.
    explicit PlaceState(std::string& calls) : _calls(calls) {}
    // `fails` reports a failure after the screen has been built, `throws` breaks off before there
    // is one, and `throwsOnceEntered` strikes in the ready and exit calls.
    bool fails = false, throws = false, throwsOnceEntered = false;

protected:
    void OnStateEnter(Done onComplete) override {
        _calls += "enter" + StateIdName() + " ";
        if (throws) throw std::runtime_error("no level");
        CreateController<PlaceController>().Initialize([this, onComplete](const Result& result) {
            // The screen already exists at this point, so a failing state leaves something behind
            // that has to be cleared away.
            Report(onComplete, fails ? Result::Failure("no garden") : result);
        });
    }
    void OnStateReady(const Result&) override { Note("ready"); }
    void HandleBackButton() override { _calls += "back" + StateIdName() + " "; }
    void OnStateExit() override { Note("exit"); }

private:
    void Note(const std::string& call) {
        // Written before the throw, so a call that breaks is still seen in the record.
        _calls += call + StateIdName() + " ";
        if (throwsOnceEntered) throw std::runtime_error("no " + call);
    }

    std::string& _calls;
};

class StatesTest : public testing::Test {
protected:
    StatesTest() {
        game.assets.data["config/Common/PopupServiceConfig"] = "{}";
        game.services.Inject<BackHandleService>(std::make_shared<BackHandleService>(game.input));
        game.services.Inject<PopupService>(std::make_shared<PopupService>());
        game.services.Inject<LoadingScreenService>(std::make_shared<LoadingScreenService>());  // switched off
        fsm = &game.services.Inject<ClientFSM>(std::make_shared<ClientFSM>());
        fsm->Restart = [this](const std::string&) { calls += "restart "; };
        for (const Place place : {Place::Login, Place::Lobby, Place::Level}) {
            auto state = std::make_unique<PlaceState>(calls);
            // Only the lobby can catch a failure. The level may take 200 ms while its screen fades
            // for 500 ms, so its transitions run over the limit.
            state->Init(place, *fsm, /*isFallback=*/place == Place::Lobby, /*isBlockingPopups=*/false,
                        /*maxTransitionTimeMS=*/place == Place::Level ? 200 : 8000);
            state->AddTransition(Way::ToLobby, Place::Lobby);
            state->AddTransition(Way::ToLevel, Place::Level);
            // There is no state 7. The state itself knows this way, so the lookup succeeds and the
            // trouble starts only in the machine.
            state->AddTransition(Way::ToNowhere, 7);
            states.push_back(state.get());
            fsm->AddState(std::move(state));
        }
        _changes = fsm->OnStateChange.Add([this](FSMState& state) {
            calls += "now" + state.StateIdName() + " ";
            // Taken out before it is called, so it runs for one change only, even when it asks for
            // another transition itself.
            if (onChange) std::exchange(onChange, {})();
        });
        fsm->SetInitialState(Place::Login);
        // Long enough for the first screen to finish its fade of half a second.
        game.Seconds(1);
    }

    std::string Calls() { return std::exchange(calls, {}); }
    size_t Screens() {
        size_t count = 0;
        for (const auto& root : game.scene.Roots()) count += root->Get<PlaceView>() != nullptr;
        return count;
    }
    bool IsInputBlocked() { return game.scene.Find("FSM Blocker")->IsActive(); }

    // Declared before `game`, and so destroyed after it: the states hold a reference to this
    // string.
    std::string calls;
    std::vector<std::string> errors;
    std::function<void()> onChange;
    ScreenServices game{
        {{"Screen", R"({"PlaceView": {}, "FadeTransition": {"_animateTime": 0.5}})"},
         {"Question", R"({"Canvas": {}, "BasePopupView": {}})"},
         {"Cover", R"({"BaseView": {}, "FadeTransition": {"_animateTime": 0.2}})"},
         {"Hills", R"({"BaseView": {}})"},
         {"Sea", R"({"BaseView": {}})"},
         {"PopupUiBlocker", R"({"Canvas": {}, "CanvasGroup": {}, "Button": {},
                                                "UiBlockerView": {"_closeButton": ".", "_canvasGroup": "."}})"}},
        {AddOverlayComponents, AddPopupComponents,
         [](std::vector<const ComponentClass*>& classes) { classes.push_back(&ClassOf<PlaceView>()); }}};
    ClientFSM* fsm;
    std::vector<PlaceState*> states;

private:
    Subscription _changes;
    // Set up before the body of the constructor runs, so errors from building the states are
    // collected too.
    Subscription _errors =
        Debugger::OnErrorReceived.Add([this](std::string_view message, std::string_view, std::string_view) {
            errors.emplace_back(message);
        });
};

TEST_F(StatesTest, OneStateGoesBeforeTheNextComes) {
    EXPECT_EQ(Calls(), "nowLogin enterLogin ");
    EXPECT_FALSE(IsInputBlocked());
    fsm->PerformTransition(Way::ToLobby);
    // 0.3 of the 0.5 seconds on the way out: Login is still leaving.
    game.Seconds(0.3f);
    EXPECT_TRUE(IsInputBlocked());
    EXPECT_TRUE(game.services.Resolve<PopupService>()->IsLogicallyBlocked());
    fsm->PerformTransition(Way::ToLevel);  // refused on the way out
    EXPECT_THAT(errors, testing::ElementsAre(testing::HasSubstr("already active")));
    game.Seconds(0.5f);
    EXPECT_EQ(Calls(), "exitLogin enterLobby ");
    // At 0.8 seconds the lobby is already current, yet "nowLobby" is missing from the record
    // because its screen is still coming in.
    EXPECT_EQ(fsm->CurrentState(), states[1]);
    // Has no effect while input is blocked: no "backLobby" turns up below.
    game.input.BackPressed();
    // Asked for while the lobby arrives, and again by those who hear of it: all hear of the lobby first.
    fsm->PerformTransition(Way::ToLobby);
    // The later wish replaces the earlier one. The lobby is therefore not entered a second time,
    // and the way leads on to the level.
    onChange = [&] { fsm->PerformTransition(Way::ToLevel); };
    game.Seconds(0.5f);
    EXPECT_EQ(Calls(), "nowLobby readyLobby ");
    // The lobby has been announced, but the way to the level has begun at once, so the block
    // stays.
    EXPECT_TRUE(IsInputBlocked());
    game.Seconds(1.5f);
    EXPECT_EQ(Calls(), "exitLobby enterLevel nowLevel readyLevel ");
    EXPECT_FALSE(IsInputBlocked());
    EXPECT_FALSE(game.services.Resolve<PopupService>()->IsLogicallyBlocked());
    EXPECT_EQ(fsm->StateNumber(), 3);
    EXPECT_EQ(Screens(), 1u);
    game.input.BackPressed();
    game.Frames(1);
    EXPECT_EQ(Calls(), "backLevel ");
}

TEST_F(StatesTest, TheBackKeyDoesNotReachAStateBehindAPopup) {
    auto* popups = game.services.Resolve<PopupService>();
    PopupOptions options;
    // The key must not close the popup either; otherwise the first round would not show who holds
    // the key back.
    options.AllowedClosingByHotkey = false;
    popups->OptionsLibrary.SetPopupSettings<BasePopupView>(options);
    popups->ShowNew<QuestionPopup>(PopupDisplayMode::Regular);
    // In the first round the popup is open and the state hears nothing. It is closed at the end of
    // that round, so the second press reaches Login.
    for (const char* heard : {"", "backLogin "}) {
        Calls();
        game.input.BackPressed();
        game.Seconds(1);
        EXPECT_EQ(Calls(), heard);
        popups->CloseCurrent();
        game.Seconds(1);
    }
}

TEST_F(StatesTest, AnUnknownWayLeadsNowhere) {
    Calls();
    fsm->CurrentState()->DeleteTransition(Way::ToLobby);
    // One way was never added and the other has just been deleted. Both lookups give -1, and since
    // the first attempt starts nothing, the second is not refused as already active.
    for (const Way way : {Way::Unknown, Way::ToLobby}) fsm->PerformTransition(way);
    game.Seconds(1);
    EXPECT_THAT(errors, testing::ElementsAre(testing::HasSubstr("failed to find next state"),
                                             testing::HasSubstr("failed to find next state")));
    EXPECT_EQ(Calls(), "");
    EXPECT_FALSE(fsm->IsTransitionActive());
    EXPECT_FALSE(IsInputBlocked());
}

TEST_F(StatesTest, ALateStateIsReportedAndWaitedFor) {
    Calls();
    // Makes the controller report its own delay as well, hence two errors: one from the state and
    // one from its screen.
    game.assets.data["config/Common/ViewControllerServiceConfig"] = R"({"DebugTransitionTimeout": true})";
    fsm->PerformTransition(Way::ToLevel);
    game.Seconds(1.5f);
    EXPECT_THAT(errors, testing::ElementsAre(testing::HasSubstr("timed out for state"),
                                             "Controller transition timed out"));
    // Despite both reports the level arrives in full.
    EXPECT_EQ(Calls(), "exitLogin enterLevel nowLevel readyLevel ");
}

TEST_F(StatesTest, FramesPassBetweenTheStepsWhenTheBuildWantsIt) {
    const_cast<ClientConfig&>(game.configs.ClientConfig()).StateDelayFrames = 3;
    Calls();
    fsm->PerformTransition(Way::ToLobby);
    const auto framesUntil = [this](const char* call) {
        int frames = 0;
        // The limit of 300 frames turns a call that never comes into a failed expectation instead
        // of an endless loop.
        for (; calls.find(call) == std::string::npos && frames < 300; ++frames) game.Frames(1);
        return frames;
    };
    EXPECT_GT(framesUntil("exitLogin"), 6);
    // The record is not emptied in between, so this counts from the frame in which Login was left:
    // exactly the three configured frames.
    EXPECT_EQ(framesUntil("enterLobby"), 3);
    game.Seconds(2);
    EXPECT_EQ(Calls(), "exitLogin enterLobby nowLobby readyLobby ");
}

TEST_F(StatesTest, AFailureLeadsBackOrToANewStart) {
    Calls();
    states[1]->fails = true;
    fsm->PerformTransition(Way::ToLobby);
    game.Seconds(2);
    // Login is no fallback and the lobby is the one that failed, so nothing is left to go back to.
    EXPECT_EQ(Calls(), "exitLogin enterLobby exitLobby restart ");
    EXPECT_EQ(Screens(), 0u);

    // `Restart` only leaves a note in this fixture, so the new start is made by hand.
    fsm->SetInitialState(Place::Login);
    states[1]->fails = false;
    fsm->PerformTransition(Way::ToLobby);
    game.Seconds(2);
    // `fails` stays set in the second round, but the exception comes before the screen is made, so
    // it is the throw that is tested there.
    for (const bool throws : {false, true}) {
        SCOPED_TRACE(throws);
        Calls();
        (throws ? states[2]->throws : states[2]->fails) = true;
        fsm->PerformTransition(Way::ToLevel);
        game.Seconds(2);
        // The lobby is not merely shown again: it was left on the way out and is entered anew,
        // with a new screen.
        EXPECT_EQ(Calls(), "exitLobby enterLevel exitLevel enterLobby nowLobby readyLobby ");
        EXPECT_EQ(Screens(), 1u);
        EXPECT_FALSE(IsInputBlocked());
    }
    fsm->PerformTransition(Way::ToNowhere);
    game.Seconds(2);
    EXPECT_EQ(Calls(), "exitLobby enterLobby nowLobby readyLobby ");
}

TEST_F(StatesTest, AStateThatBreaksWhenItStandsOrGoesHoldsUpNobody) {
    Calls();
    for (PlaceState* state : states) state->throwsOnceEntered = true;
    for (const Way way : {Way::ToLobby, Way::ToLevel}) {
        fsm->PerformTransition(way);
        game.Seconds(2);
        EXPECT_FALSE(IsInputBlocked());
        // The old screen is gone although the exit call threw.
        EXPECT_EQ(Screens(), 1u);
    }
    EXPECT_EQ(Calls(), "exitLogin enterLobby nowLobby readyLobby exitLobby enterLevel nowLevel readyLevel ");
}

TEST_F(StatesTest, AStateBeginsInItsOwnSceneAndAFailureLeadsBackToThatOfAnother) {
    game.assets.data["config/Common/SceneServiceConfig"] =
        R"({"DefaultTransition": "Cover", "Scenes": ["Hills", "Sea"]})";
    // Added when the machine is already running, so the machine has to find it at the time of the
    // transition.
    game.services.Inject<SceneTransitionService>(std::make_shared<SceneTransitionService>());
    // The numbers are positions in the list of scenes above: 0 is Hills and 1 is Sea. Login has no
    // scene of its own.
    states[1]->BindScene(0);
    states[2]->BindScene(1);
    const auto goTo = [this](Way way) {
        Calls();
        fsm->PerformTransition(way);
        game.Seconds(4);
        // Checked after failures too: the cover must not stay over the game when the way ends in a
        // restart.
        EXPECT_FALSE(game.scene.Find("Cover"));
        return Calls();
    };
    states[1]->fails = true;
    EXPECT_EQ(goTo(Way::ToLobby), "exitLogin enterLobby exitLobby restart ");
    states[1]->fails = false;
    fsm->SetInitialState(Place::Login);
    EXPECT_EQ(goTo(Way::ToLobby), "exitLogin enterLobby nowLobby readyLobby ");
    states[2]->fails = true;
    EXPECT_EQ(goTo(Way::ToLevel), "exitLobby enterLevel exitLevel enterLobby nowLobby readyLobby ");
    // Going back to the lobby also brings back its scene in place of the one loaded for the level.
    EXPECT_TRUE(game.scene.Find("Hills"));
    EXPECT_FALSE(game.scene.Find("Sea"));
    EXPECT_EQ(Screens(), 1u);
    EXPECT_FALSE(IsInputBlocked());
}

TEST_F(StatesTest, ACachedViewStaysUntilAWayFails) {
    auto& view = game.scene.Create("map").Add<PlaceView>();
    states[0]->CacheView(view);
    // Ignored, because a view of this type is already kept. This one still belongs to the scene
    // alone.
    states[0]->CacheView(game.scene.Create("second").Add<PlaceView>());
    fsm->PerformTransition(Way::ToLobby);
    game.Seconds(2);
    // Kept by Login and found by the lobby, which also shows that a way that succeeds leaves the
    // view alone.
    EXPECT_EQ(states[1]->CachedView<PlaceView>(), &view);
    states[2]->fails = true;
    fsm->PerformTransition(Way::ToLevel);
    game.Seconds(2);
    EXPECT_EQ(states[1]->CachedView<PlaceView>(), nullptr);
    EXPECT_FALSE(game.scene.Find("map"));
    EXPECT_TRUE(game.scene.Find("second")) << "nobody has taken it over";
    states[1]->CacheView(*game.scene.Find("second")->Get<PlaceView>());
    // Once released, the view is out of reach for the `DestroyCachedViews` that follows.
    states[1]->RemoveCacheView<PlaceView>();
    states[1]->DestroyCachedViews();
    game.Seconds(0.1f);
    EXPECT_TRUE(game.scene.Find("second"));
}

TEST_F(StatesTest, NothingBeginsOnceTheGameEnds) {
    fsm->PerformTransition(Way::ToLobby);
    // Stops in the middle of the fade out, while Login has not been left yet.
    game.Seconds(0.2f);
    Calls();
    fsm->DisposeStates();
    game.Seconds(1);
    // Neither "exitLogin" nor "enterLobby" appears: the pending transition is dropped, not
    // completed.
    EXPECT_EQ(Calls(), "");
    EXPECT_EQ(Screens(), 0u);
}

}  // namespace
}  // namespace vantrel

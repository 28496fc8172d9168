/*
 * Runs controllers against a small bundle of JSON views and moves time on by hand with `Frames`
 * and `Seconds`. The tests make their controllers through the factory, start them, and then
 * compare what was reported, logged or left in the scene. `Note` writes to the fixture's `reports`
 * and `last`, so a test that goes through several cases resets the count before each one.
 */
#include <gtest/gtest.h>

#include "framework/controllers/action_update_sync_controller.h"
#include "framework/controllers/base_view_controller.h"
#include "framework/controllers/controller_factory.h"
#include "framework/controllers/loading_screen.h"
#include "framework/controllers/populate.h"
#include "framework/core/debugger.h"
#include "test_support/log_recorder.h"
#include "test_support/screen_services.h"

namespace vantrel {
namespace {

// Appends its name to the caller's string when it is disposed, so that the string shows the order
// of disposal. It holds a reference, therefore the string has to be declared before the
// controllers and outlive them.
class A : public BaseController {
public:
    A(std::string& calls, const char* name) : _calls(calls), _name(name) {}

protected:
    void OnDispose() override { _calls += _name; }

private:
    std::string& _calls;
    const char* _name;
};

// Adds nothing but a type of its own, by which the tests tell lookup and disposal by class apart.
class B : public A {
public:
    using A::A;
};

class ScreenView : public BaseView {
public:
    // Appends instead of replacing, so that a repeated, lost or swapped delivery would show in the
    // text.
    void InjectData(const std::string& title) { titles += title; }
    std::string titles;

    BOOST_DESCRIBE_CLASS(ScreenView, (BaseView), (), (), ())
};
class ScreenController : public BaseViewController<ScreenView> {
public:
    // The file name has to be set before `Initialize`, which starts the loading of the view.
    explicit ScreenController(std::string file) { DefaultAssetName = std::move(file); }
    int loaded = 0;

protected:
    void OnViewLoaded() override { ++loaded; }
};

/// A view in another one, with a controller of its own.
class PartView : public BaseView {
public:
    BaseController* CreateController(BaseController& parent) override;

private:
    BOOST_DESCRIBE_CLASS(PartView, (BaseView), (), (), ())
};
class PartController : public BaseViewController<PartView> {
public:
    explicit PartController(int number = 0) : number(number) {}
    const int number;

protected:
    void OnViewLoaded() override {}
};
// Makes the part's controller a child of the one passed in, which is why the test can find it in
// the screen's container.
BaseController* PartView::CreateController(BaseController& parent) {
    return &parent.CreateOver<PartController>(*this);
}

class ControllersTest : public testing::Test {
protected:
    /// Counts the reports and keeps the last one.
    Done Note() {
        // The callback captures the fixture itself and may therefore run at any later frame of the
        // same test.
        return [this](const Result& result) {
            ++reports;
            last = result;
        };
    }

    int reports = 0;
    Result last;
    ScreenServices game{
        {{"Screen", R"({"ScreenView": {}, "FadeTransition": {"_animateTime": 0.5}, "children": [
            {"name": "part", "PartView": {}, "FadeTransition": {"_animateTime": 1}}]})"},
         {"NoView", R"({"BaseView": {}})"},
         {"Waiting", R"({"CanvasGroup": {}, "LoadingScreenView": {"_canvasGroup": ".", "_cancel": "cancel",
                             "_loadingImg": "sign", "_blockerImage": "shade"}, "children": [
                             {"name": "cancel", "ExtendedButton": {}}, {"name": "sign"}, {"name": "shade", "Image": {}}]})"},
         {"Broken", "{"}},
        {[](std::vector<const ComponentClass*>& classes) {
            // The JSON above names these classes as components, so they have to be among the
            // classes the scene can build.
            classes.insert(classes.end(),
                           {&ClassOf<ScreenView>(), &ClassOf<PartView>(), &ClassOf<LoadingScreenView>()});
        }}};
};

TEST_F(ControllersTest, ATreeEndsClassByClass) {
    std::string calls;
    const auto root = game.Factory().Create<A>(calls, "root ");
    root->Create<A>(calls, "a1 ").Initialize();
    root->Create<B>(calls, "b1 ").Initialize();
    root->Create<A>(calls, "a2 ").Initialize();
    root->Create<A>(calls, "never begun ");
    // Disposing a controller that has not been initialized does nothing, and it can still be
    // initialized afterwards.
    root->Dispose();
    EXPECT_EQ(calls, "");  // it has not begun either
    root->Initialize();
    root->Dispose();
    root->Dispose();
    // The children were made as a1, b1, a2, but both of class A end before the one of class B, and
    // the root's own hook runs before theirs. The child that was never initialized is absent, and
    // the second `Dispose` adds nothing.
    EXPECT_EQ(calls, "root a1 a2 b1 ");
}

class Answer : public BaseCommand {
protected:
    // The failure message serves as the channel for the answer: "42" comes back only if the
    // command was given a registry in which it finds the factory.
    void Execute() override { ExecuteCompleted(Result::Failure(GetService<CommandFactory>() ? "42" : "")); }
};
class Asker : public BaseController {
public:
    using BaseController::GetCommand, BaseController::HideLoadingScreen, BaseController::ShowLoadingScreen;
};

TEST_F(ControllersTest, FindsWhatLiesDeeperAndMakesCommands) {
    std::string calls;
    const auto root = game.Factory().Create<A>(calls, "root ");
    const auto& below = root->Create<A>(calls, "a").Create<B>(calls, "b");
    root->Create<A>(calls, "c");
    // The two are "a" and "c". `GetChildren` and `GetChild` look at direct children only, so "b",
    // which lies below "a", is found by `GetChildInHierarchy` alone.
    EXPECT_EQ(root->Container().GetChildren<A>().size(), 2u);
    EXPECT_EQ(root->Container().GetChild<B>(), nullptr);
    EXPECT_EQ(root->Container().GetChildInHierarchy<B>(), &below);

    game.services.Inject<CommandFactory>(std::make_shared<CommandFactory>());
    const auto asker = game.Factory().Create<Asker>();
    // Both commands live until the end of this statement, so different addresses do prove two
    // objects.
    EXPECT_NE(asker->GetCommand<Answer>(), asker->GetCommand<Answer>());
    const std::shared_ptr<ICommand> command = asker->GetCommand<Answer>();
    command->Execute(Note());
    EXPECT_EQ(last.Messages(), std::vector<std::string>{"42"});
}

TEST_F(ControllersTest, OnlyTheLastRequestOfAFrameRuns) {
    const auto wishes = game.Factory().Create<ActionUpdateSyncController>();
    wishes->Initialize();
    std::string done;
    // Both wishes arrive before a frame has passed. The second replaces the first, and neither
    // runs inside `Sync`.
    for (const char* wish : {"a", "b"}) wishes->Sync([&done, wish] { done += wish; });
    EXPECT_EQ(done, "");
    game.Frames(2);
    EXPECT_EQ(done, "b");
}

TEST_F(ControllersTest, ACallbackMayDisposeItsController) {
    std::string calls;
    const auto controller = game.Factory().Create<A>(calls, "ended");
    // The controller is ended from within its own `Initialize`. The local pointer keeps the object
    // alive until that call has returned.
    controller->Initialize([&](const Result&) { controller->Dispose(); });
    EXPECT_EQ(calls, "ended");
}

TEST_F(ControllersTest, AViewComesWithItsPartsOrNotAtAll) {
    const auto screen = game.Factory().Create<ScreenController>("Screen");
    screen->Initialize(Note());
    // No report may come from within `Initialize`, since the view takes frames to load.
    EXPECT_EQ(reports, 0);
    game.Frames(2);
    EXPECT_EQ(reports, 1);
    EXPECT_TRUE(last.Success());
    EXPECT_EQ(screen->loaded, 1);
    const auto* part = screen->Container().GetChild<PartController>();
    ASSERT_NE(part, nullptr);
    // The existing part serves as the example, and the items 7 and 8 give two copies beside it.
    // That makes the three children counted below.
    const auto more =
        Populate<PartController>(*screen, *part->View(), screen->View()->Object(), std::array{7, 8});
    ASSERT_EQ(more.size(), 2u);
    EXPECT_EQ(more[1]->number, 8);
    EXPECT_EQ(screen->View()->Object().Children().size(), 3u);
    // The overload that takes a controller lets `more[0]` stand for the first item and drops that
    // item, so only 9 gets a new copy.
    const auto all = Populate<PartController>(*screen, *more[0], screen->View()->Object(), std::array{7, 9});
    ASSERT_EQ(all.size(), 2u);
    EXPECT_EQ(all[0], more[0]);
    EXPECT_EQ(all[1]->number, 9);
    screen->Dispose();
    game.Frames(1);
    EXPECT_TRUE(game.scene.Roots().empty());

    // Among these are a file that is not in the bundle, a view without a `ScreenView` and text
    // that is no complete JSON. Every case has to end in exactly one failed report, without
    // `OnViewLoaded` and without objects left in the scene.
    for (const char* file : {"", "Missing", "NoView", "Broken"}) {
        SCOPED_TRACE(file);
        const LogRecorder log;
        reports = 0;
        const auto faulty = game.Factory().Create<ScreenController>(file);
        faulty->Initialize(Note());
        game.Frames(3);
        EXPECT_EQ(reports, 1);
        EXPECT_TRUE(last.Failed());
        EXPECT_EQ(faulty->loaded, 0);
        EXPECT_TRUE(game.scene.Roots().empty());
    }
}

TEST_F(ControllersTest, AViewGetsItsDataAsSoonAsItIsThere) {
    const auto screen = game.Factory().Create<ScreenController>("Screen");
    // Data and name prefix are given before there is a view. They have to be kept until it is
    // loaded, while "late" reaches the view directly.
    screen->InjectViewData("early ");
    screen->AddSceneObjectNamePrefix("Lobby ");
    screen->Initialize();
    game.Frames(2);
    screen->InjectViewData("late");
    EXPECT_EQ(screen->View()->titles, "early late");
    EXPECT_EQ(screen->View()->Object().Name(), "Lobby Screen");
    screen->Dispose();
}

TEST_F(ControllersTest, ALoadingScreenCanBeShownAgain) {
    // The asset has to be in place before the service is registered, because a configured service
    // reads it to decide whether it is switched on.
    game.assets.data["config/Common/LoadingScreenServiceConfig"] = R"({"LoadingScreen": "Waiting"})";
    game.services.Inject<LoadingScreenService>(std::make_shared<LoadingScreenService>());
    const auto asker = game.Factory().Create<Asker>();
    asker->Initialize();
    std::string error;
    // Declared after `error` and so destroyed before it, which keeps the string alive as long as
    // the handler that writes to it.
    const Subscription errors = Debugger::OnErrorReceived.Add(
        [&error](std::string_view message, std::string_view, std::string_view) { error = message; });
    asker->HideLoadingScreen();
    EXPECT_EQ(error, "There is no opened loading screen by this controller");
    for (int i = 0; i < 2; ++i) {
        asker->ShowLoadingScreen();
        // Two seconds cover the usual delay of 1 and the fade of 0.3, so the screen is fully
        // opaque by then.
        game.Seconds(2);
        ASSERT_EQ(game.scene.Roots().size(), 1u);
        const SceneObject& sign = *game.scene.Roots()[0];
        EXPECT_EQ(sign.Get<CanvasGroup>()->Alpha(), 1);
        asker->HideLoadingScreen();
        EXPECT_TRUE(sign.IsActive()) << "it fades away";
        // Longer than the fade of 0.3 seconds, after which the object is switched off but kept.
        // The second round therefore still finds a single root.
        game.Seconds(0.4f);
        EXPECT_FALSE(sign.IsActive());
    }
    asker->Dispose();
    game.Frames(1);
    EXPECT_TRUE(game.scene.Roots().empty());
}

TEST_F(ControllersTest, DisposedWhileItsViewLoads) {
    auto screen = game.Factory().Create<ScreenController>("Screen");
    screen->Initialize(Note());
    // Disposal comes before the first frame, while the load is under way, and the test then drops
    // its own reference. The load still reports once, as a success, and leaves no view behind.
    screen->Dispose();
    screen.reset();
    game.Frames(3);
    EXPECT_EQ(reports, 1);
    EXPECT_TRUE(last.Success());
    EXPECT_TRUE(game.scene.Roots().empty());
}

TEST_F(ControllersTest, ATransitionEndsOnceAlsoWhenItsScreenIsGone) {
    for (const bool isDisposed : {false, true}) {
        SCOPED_TRACE(isDisposed);
        reports = 0;
        const auto screen = game.Factory().Create<ScreenController>("Screen");
        screen->Initialize();
        // Outlasts both transitions in, 0.5 seconds for the screen and 1 for its part.
        game.Seconds(1.2f);
        screen->StartAutoOutTransition(Note());
        game.Seconds(0.6f);  // the screen is out, its part is not
        EXPECT_EQ(reports, 0);
        if (isDisposed) screen->Dispose();
        // The flag counts as 0 or 1: disposal completes the pending transition at once, otherwise
        // the report waits for the part, which needs 1 second.
        EXPECT_EQ(reports, isDisposed);
        // Now 1.2 seconds have passed, so the part is out too. In the disposed case the count must
        // stay at 1.
        game.Seconds(0.6f);
        EXPECT_EQ(reports, 1);
        screen->StartAutoOutTransition(Note());  // each goes out once
        EXPECT_EQ(reports, 2);
        screen->Dispose();
        game.Frames(1);
        EXPECT_EQ(reports, 2);
    }
}

}  // namespace
}  // namespace vantrel

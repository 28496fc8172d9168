#include <gtest/gtest.h>

#include "framework/controllers/base_view_controller.h"
#include "framework/controllers/controller_factory.h"
#include "test_support/log_recorder.h"
#include "test_support/screen_services.h"

namespace vantrel {
namespace {

class A : public BaseController {
public:
    A(std::string& calls, const char* name) : _calls(calls), _name(name) {}

protected:
    void OnDispose() override { _calls += _name; }

private:
    std::string& _calls;
    const char* _name;
};

class B : public A {
public:
    using A::A;
};

class ScreenView : public BaseView {
    BOOST_DESCRIBE_CLASS(ScreenView, (BaseView), (), (), ())
};
class ScreenController : public BaseViewController<ScreenView> {
public:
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
protected:
    void OnViewLoaded() override {}
};
BaseController* PartView::CreateController(BaseController& parent) {
    return &parent.CreateOver<PartController>(*this);
}

class ControllersTest : public testing::Test {
protected:
    /// Counts the reports and keeps the last one.
    Done Note() {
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
         {"Broken", "{"}},
        {[](std::vector<const ComponentClass*>& classes) {
            classes.insert(classes.end(), {&ClassOf<ScreenView>(), &ClassOf<PartView>()});
        }}};
};

TEST_F(ControllersTest, ATreeEndsClassByClass) {
    std::string calls;
    const auto root = game.Factory().Create<A>(calls, "root ");
    root->Create<A>(calls, "a1 ").Initialize();
    root->Create<B>(calls, "b1 ").Initialize();
    root->Create<A>(calls, "a2 ").Initialize();
    root->Create<A>(calls, "never begun ");
    root->Dispose();
    EXPECT_EQ(calls, "");  // it has not begun either
    root->Initialize();
    root->Dispose();
    root->Dispose();
    EXPECT_EQ(calls, "root a1 a2 b1 ");
}

TEST_F(ControllersTest, WhoeverIsToldWithinTheCallMayDispose) {
    std::string calls;
    const auto controller = game.Factory().Create<A>(calls, "ended");
    controller->Initialize([&](const Result&) { controller->Dispose(); });
    EXPECT_EQ(calls, "ended");
}

TEST_F(ControllersTest, AViewComesWithItsPartsOrNotAtAll) {
    const auto screen = game.Factory().Create<ScreenController>("Screen");
    screen->Initialize(Note());
    EXPECT_EQ(reports, 0);
    game.Frames(2);
    EXPECT_EQ(reports, 1);
    EXPECT_TRUE(last.Success());
    EXPECT_EQ(screen->loaded, 1);
    EXPECT_NE(screen->Container().GetChild<PartController>(), nullptr);
    screen->Dispose();
    game.Frames(1);
    EXPECT_TRUE(game.scene.Roots().empty());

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

TEST_F(ControllersTest, DisposedWhileItsViewLoads) {
    auto screen = game.Factory().Create<ScreenController>("Screen");
    screen->Initialize(Note());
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
        game.Seconds(1.2f);
        screen->StartAutoOutTransition(Note());
        game.Seconds(0.6f);  // the screen is out, its part is not
        EXPECT_EQ(reports, 0);
        if (isDisposed) screen->Dispose();
        EXPECT_EQ(reports, isDisposed);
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

#include "engine/input/input.h"

#include <gtest/gtest.h>

#include <sstream>

#include "engine/base/clock.h"
#include "engine/render/draw_groups.h"
#include "engine/render/draw_order.h"
#include "engine/scene/scene.h"

namespace vantrel {
namespace {

/// A square to touch, two units wide.
class Patch : public Drawable {
public:
    Patch() { _takesTouches = true; }
    Box LocalBounds() const override { return {{-1, -1}, {1, 1}}; }
    void Draw(DrawList&, Color) override {}

private:
    BOOST_DESCRIBE_CLASS(Patch, (Drawable), (), (), ())
};

/// Writes down what it hears, as "a.down".
class Pressed : public Component, public IPressHandler {
public:
    bool WantsButton(int button) const override { return button < 2; }
    void OnPointerEnter(const PointerEvent&) override { Note("enter"); }
    void OnPointerExit(const PointerEvent&) override { Note("exit"); }
    void OnPointerDown(const PointerEvent& event) override { Note(event.button == 0 ? "down" : "down2"); }
    void OnPointerUp(const PointerEvent&) override { Note("up"); }
    void OnPointerClick(const PointerEvent&) override { Note("click"); }

    std::string* heard = nullptr;

private:
    void Note(const char* what) { *heard += Object().Name() + "." + what + " "; }

    BOOST_DESCRIBE_CLASS(Pressed, (Component), (), (), ())
};

class Dragged : public Component, public IDragHandler {
public:
    bool WantsDrag(Vec2 way) const override { return (std::abs(way.x) > std::abs(way.y)) == sideways; }
    void OnBeginDrag(const PointerEvent&) override { *heard += Object().Name() + ".begin "; }
    void OnDrag(const PointerEvent& event) override { moved += event.delta; }
    void OnEndDrag(const PointerEvent&) override { *heard += Object().Name() + ".end "; }

    std::string* heard = nullptr;
    bool sideways = true;
    Vec2 moved;

private:
    BOOST_DESCRIBE_CLASS(Dragged, (Component), (), (), ())
};

class Backdrop : public Component, public IBackdrop {
    BOOST_DESCRIBE_CLASS(Backdrop, (Component), (), (), ())
};

class Filter : public Component, public ITouchFilter {
public:
    bool LetsTouch(Vec2 world) const override { return world.x < 0; }

private:
    BOOST_DESCRIBE_CLASS(Filter, (Component), (), (), ())
};

class InputTest : public testing::Test {
protected:
    SceneObject& Add(const std::string& name, SceneObject* parent = nullptr) {
        SceneObject& object = scene.Create(name, parent);
        object.Add<Patch>();
        object.Add<Pressed>().heard = &heard;
        return object;
    }
    Dragged& AddDragged(SceneObject& object, bool sideways) {
        Dragged& dragged = object.Add<Dragged>();
        dragged.heard = &heard;
        dragged.sideways = sideways;
        return dragged;
    }
    std::string TopAt(Vec2 world) {
        const Drawable* element = input.ElementAt(scene, world);
        return element ? element->Object().Name() : "";
    }
    std::string Heard() { return std::exchange(heard, {}); }

    std::string heard;
    DrawOrder order;
    Input input{order};
    Clock clock;
    Scene scene{Engine{.clock = &clock, .input = &input}};
};

TEST_F(InputTest, ATouchGoesToTheFrontmostElementThatTakesIt) {
    SceneObject& back = Add("back");
    SceneObject& front = Add("front");
    EXPECT_EQ(TopAt({0.5f, 0}), "front");
    EXPECT_EQ(input.CoverOf(scene, back), &front);
    EXPECT_EQ(input.CoverOf(scene, front), nullptr);
    EXPECT_EQ(TopAt({3, 0}), "");

    // Each of these takes the front one out of the way.
    front.SetLocalScale(Vec2{1, 0});
    EXPECT_EQ(TopAt({0.5f, 0}), "back");
    front.SetLocalScale(0);
    EXPECT_EQ(TopAt({0.5f, 0}), "back");
    front.SetLocalScale(1);
    front.Get<Patch>()->SetTakesTouches(false);
    EXPECT_EQ(TopAt({0.5f, 0}), "back");
    front.Get<Patch>()->SetTakesTouches(true);
    back.Get<Patch>()->SetSorting(SortingLayer::Popups, 0);
    EXPECT_EQ(TopAt({0.5f, 0}), "back");
    back.Get<Patch>()->SetSorting(SortingLayer::Default, 0);
    front.Add<CanvasGroup>().SetBlocksTouches(false);
    EXPECT_EQ(TopAt({0.5f, 0}), "back");
    front.Get<CanvasGroup>()->SetBlocksTouches(true);
    front.Get<CanvasGroup>()->SetAlpha(0);
    EXPECT_EQ(TopAt({0.5f, 0}), "front");  // unseen, but there
    front.Get<CanvasGroup>()->SetInteractable(false);
    EXPECT_EQ(TopAt({0.5f, 0}), "");  // it takes the touch, and does nothing
    front.Get<CanvasGroup>()->SetInteractable(true);
    front.Add<Filter>();
    EXPECT_EQ(TopAt({0.5f, 0}), "back");
    EXPECT_EQ(TopAt({-0.5f, 0}), "front");
}

TEST_F(InputTest, ADebouncedFingerCanDragButNotPress) {
    SceneObject& list = Add("list");
    AddDragged(list, true);
    input.Debounce(scene);
    input.PointerDown(scene, {});
    input.PointerMoved(scene, {0.9f, 0});
    input.PointerUp(scene, {0.9f, 0});
    EXPECT_EQ(Heard(), "list.begin list.end ");
    EXPECT_EQ(TopAt({}), "");
    EXPECT_TRUE(input.CanTouch(scene, list)) << "it is within reach, whatever the finger does";
    clock.Step(1);
    EXPECT_EQ(TopAt({}), "list");
}

TEST_F(InputTest, AMouseThatRestsHearsWhatComesUnderIt) {
    SceneObject& a = Add("a");
    input.PointerMoved(scene, {0.1f, 0});
    a.SetLocalPosition({3, 0});
    Add("b");
    input.PointerRests(scene);
    EXPECT_EQ(Heard(), "a.enter a.exit b.enter ");
    input.PointerLeft();
    input.PointerRests(scene);
    EXPECT_EQ(Heard(), "b.exit ");
}

TEST_F(InputTest, APressIsHeardWhereItBegan) {
    Add("a");
    Add("b").SetLocalPosition({3, 0});
    input.PointerDown(scene, {0.1f, 0});
    input.PointerUp(scene, {0.1f, 0});
    EXPECT_EQ(Heard(), "a.enter a.down a.up a.click ");
    input.PointerDown(scene, {0.1f, 0});
    input.PointerUp(scene, {3, 0});
    EXPECT_EQ(Heard(), "a.down a.exit b.enter a.up ");

    // Other buttons wait for the one that is held.
    input.PointerDown(scene, {3, 0}, 1);
    input.PointerDown(scene, {3, 0});
    input.PointerUp(scene, {3, 0});
    input.PointerUp(scene, {3, 0}, 1);
    EXPECT_EQ(Heard(), "b.down2 b.up b.click ");
    input.PointerDown(scene, {3, 0}, 2);
    input.PointerUp(scene, {3, 0}, 2);
    EXPECT_EQ(Heard(), "") << "nobody wants that button";
    // A press whose end was lost outside the window ends with the next one.
    input.PointerDown(scene, {3, 0});
    input.PointerDown(scene, {3, 0});
    EXPECT_EQ(Heard(), "b.down b.up b.down ");
    input.PointerCancelled();
    input.PointerCancelled();
    input.PointerUp(scene, {3, 0});
    EXPECT_EQ(Heard(), "b.up ");
}

TEST_F(InputTest, ASecondThumbEndsTheTapOfTheFirst) {
    SceneObject& a = Add("a");
    Add("b").SetLocalPosition({3, 0});
    const auto replace = [&](double heldFor) {
        input.PointerDown(scene, {0.1f, 0});
        clock.Step(heldFor);
        input.PointerReplaced(scene, {3, 0});
        input.PointerDown(scene, {3, 0});
        input.PointerUp(scene, {3, 0});
        return Heard();
    };
    EXPECT_EQ(replace(0.1), "a.enter a.down a.up a.click a.exit b.enter b.down b.up b.click ");
    EXPECT_EQ(replace(2), "b.exit a.enter a.down a.up a.exit b.enter b.down b.up b.click ") << "it rested";
    AddDragged(a, true);
    input.PointerDown(scene, {0.1f, 0});
    input.PointerMoved(scene, {0.9f, 0});
    input.PointerReplaced(scene, {3, 0});
    EXPECT_EQ(Heard(), "b.exit a.enter a.down a.begin a.up a.end ");
}

TEST_F(InputTest, APinchPressesNothing) {
    Add("a");
    Add("b").SetLocalPosition({3, 0});
    SceneObject& shade = Add("shade");
    shade.SetLocalPosition({6, 0});
    shade.Add<Backdrop>();
    Add("c", &shade).SetLocalPosition({6, 0});
    const struct {
        float first, second;
        double apart;
        const char* clicks;
    } cases[] = {{0, 9, 0.05, ""},    {9, 0, 0.05, ""},   {0, 6, 0.05, ""}, {6, 0, 0.05, ""}, {0, 3, 0, "ab"},
                 {0, 12, 0.05, "ac"}, {0, 0, 0.05, "aa"}, {0, 9, 0.2, "a"}, {9, 0, 0.2, "a"}};
    for (const auto& [first, second, apart, clicks] : cases) {
        input.PointerDown(scene, {first, 0});
        clock.Step(apart);
        input.PointerReplaced(scene, {second, 0});
        input.PointerDown(scene, {second, 0});
        input.PointerUp(scene, {second, 0});
        std::string clicked;
        std::istringstream words(Heard());
        for (std::string word; words >> word;) {
            if (word.ends_with(".click")) clicked += word.substr(0, word.find('.'));
        }
        EXPECT_EQ(clicked, clicks) << first << " and " << second;
        input.PointerDown(scene, {0, 0});
        input.PointerUp(scene, {0, 0});
        EXPECT_TRUE(Heard().ends_with("a.click ")) << "the next touch counts again";
    }
}

TEST_F(InputTest, OnlyActiveComponentsHearOfIt) {
    SceneObject& outer = Add("outer");
    SceneObject& inner = Add("inner", &outer);
    inner.Get<Pressed>()->SetEnabled(false);
    input.PointerDown(scene, {0, 0});
    EXPECT_EQ(Heard(), "outer.enter outer.down ");
    outer.Destroy();
    input.PointerUp(scene, {0, 0});
    scene.EndFrame();
    EXPECT_EQ(Heard(), "");
}

TEST_F(InputTest, ADragGoesToTheNearestThatWantsIt) {
    SceneObject& pages = Add("pages");
    AddDragged(pages, /*sideways=*/true);
    SceneObject& list = Add("list", &pages);
    Dragged& down = AddDragged(list, /*sideways=*/false);
    Add("button", &list);
    const auto drag = [this](Vec2 way) {
        input.PointerDown(scene, {0, 0});
        input.PointerMoved(scene, way * 0.2f);  // a finger trembles
        input.PointerMoved(scene, way);
        input.PointerUp(scene, way);
        input.PointerMoved(scene, {0, 0});
        return Heard();
    };
    EXPECT_EQ(drag({0, 0.9f}), "button.enter button.down button.up list.begin list.end ");
    EXPECT_NEAR(down.moved.y, 0.72f, 1e-5f);
    EXPECT_EQ(drag({0.9f, 0}), "button.down button.up pages.begin pages.end ");
    pages.Get<Dragged>()->SetEnabled(false);
    EXPECT_EQ(drag({0.9f, 0}), "button.down button.up button.click ");  // nobody wants it: still a click
}

TEST_F(InputTest, InputIsForgottenWithItsFrame) {
    EXPECT_FALSE(input.HadAnyInput());
    input.PointerDown(scene, {50, 0});  // beside everything
    input.BackPressed();
    input.TextEntered("é");
    EXPECT_TRUE(input.HasAnyInputBegan() && input.HadAnyInput() && input.WentBack());
    EXPECT_EQ(input.EnteredText(), "é");
    input.StartFrame();
    EXPECT_FALSE(input.HasAnyInputBegan() || input.HadAnyInput() || input.WentBack());
    EXPECT_EQ(input.EnteredText(), "");
}

}  // namespace
}  // namespace vantrel

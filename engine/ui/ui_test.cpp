#include "engine/ui/aspect_fit.h"
#include "engine/ui/button.h"
#include "engine/ui/hole_overlay.h"
#include "engine/ui/input_field.h"
#include "engine/ui/side_room.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "engine/ui/ui_fixture.h"

namespace vantrel {
namespace {

class UiTest : public UiFixture {
protected:
    Button& MakeButton(const std::string& name, SceneObject& parent, Vec2 size, Vec2 position = {}) {
        Button& button = Element(name, parent, size, position).Add<Button>();
        kept.push_back(button.AddListener([this, name] { clicks += name; }));
        return button;
    }
    std::string ClicksAt(Vec2 place) {
        clicks.clear();
        Click(place);
        return clicks;
    }

    Subscriptions kept;
    std::string clicks;
};

TEST_F(UiTest, AButtonIsClickedOnlyWhereAndWhenItCanBe) {
    MakeButton("a", canvas, {200, 200});
    Button& b = MakeButton("b", canvas, {100, 100});
    EXPECT_EQ(ClicksAt({0, 0}), "b");
    EXPECT_EQ(ClicksAt({80, 0}), "a");
    EXPECT_EQ(ClicksAt({300, 0}), "");
    input.PointerDown(scene, {0, 0}, 1);
    EXPECT_FALSE(b.IsPressed());
    input.PointerUp(scene, {0, 0}, 1);
    EXPECT_EQ(clicks, "");

    b.SetInteractable(false);
    EXPECT_EQ(ClicksAt({0, 0}), "");  // still in the way
    b.SetInteractable(true);
    CanvasGroup& group = canvas.Add<CanvasGroup>();
    group.SetInteractable(false);
    EXPECT_EQ(b.State(), SelectableState::Disabled);
    EXPECT_EQ(ClicksAt({0, 0}), "");
    group.SetInteractable(true);
    Down({0, 0});
    EXPECT_EQ(b.State(), SelectableState::Pressed);
    Move({0, 400});
    EXPECT_EQ(b.State(), SelectableState::Normal);
    Up({0, 400});
    Down({0, 0});
    b.Object().SetActive(false);
    b.Object().SetActive(true);
    EXPECT_EQ(b.State(), SelectableState::Normal) << "it was hidden under the finger";
    Up({0, 0});
}

class Door : public Component, public INamedCalls {
public:
    std::vector<NamedMethod> NamedMethods() override {
        return {{"Open", [this] { calls += "Open"; }}};
    }
    std::string calls;

private:
    BOOST_DESCRIBE_CLASS(Door, (Component), (), (), ())
};

TEST_F(UiTest, AClickCallsTheFilesListenersThenTheOthers) {
    Door& door = canvas.AddChild("door").Add<Door>();
    Button& button = MakeButton("a", canvas, {200, 200});
    using Listeners = std::vector<NamedListener>;
    auto* field = RecordOf<Button>().Find("_onClick")->In(static_cast<void*>(&button));
    static_cast<Listeners*>(field)->push_back({door.Object(), "Open"});
    kept.push_back(button.AddListener([&] { button.Object().Destroy(); }));
    kept.push_back(button.AddListener([&] { clicks += door.calls; }));
    EXPECT_EQ(ClicksAt({0, 0}), "aOpen");  // to the end, though the second one has ended the button
    Frames();
    EXPECT_EQ(ClicksAt({0, 0}), "");
}

TEST_F(UiTest, TheScreenIsAsHighAsTheWindowShows) {
    camera.SetPixels({1100, 3000});
    Frames();
    EXPECT_EQ(canvas.Rect()->Size(), (Vec2{1100, 3000}));
    camera.SetPixels({3000, 1000});
    Frames();
    EXPECT_EQ(canvas.Rect()->Size(), (Vec2{1100, 2400}));
}

TEST_F(UiTest, WhatKeepsToTheEdgesLeavesTheMiddleFreeInAWideWindow) {
    SceneObject& sides = Element("sides", canvas, {});
    sides.Rect()->Fill();
    SideRoom& room = sides.Add<SideRoom>();
    *static_cast<float*>(RecordOf<SideRoom>().Find("_width")->In(static_cast<void*>(&room))) = 260;
    for (const auto& [pixels, width] : {std::pair{1100, 1100}, {1600, 1100}, {1700, 1620}, {3000, 1620}}) {
        camera.SetPixels({pixels, 2400});
        Frames();
        EXPECT_EQ(sides.Rect()->Size().x, static_cast<float>(width)) << pixels;
    }
}

TEST_F(UiTest, APageCanGoOutOfSightAndOutOfReach) {
    MakeButton("a", canvas, {200, 200});
    SceneObject& page = Element("page", canvas, {500, 500}, {100, 0});
    Canvas& own = page.Add<Canvas>();
    EXPECT_EQ(page.WorldScale(), (Vec2{0.01f, 0.01f}));
    EXPECT_EQ(page.Rect()->Size(), (Vec2{500, 500}));
    MakeButton("b", page, {200, 200}, {-100, 0});
    EXPECT_EQ(ClicksAt({0, 0}), "b");
    own.SetTouchable(false);
    EXPECT_EQ(ClicksAt({0, 0}), "a");
    own.SetTouchable(true);
    own.SetDeaf(true);
    EXPECT_EQ(ClicksAt({0, 0}), "");
    own.SetDeaf(false);
    own.SetEnabled(false);
    EXPECT_EQ(ClicksAt({0, 0}), "a");
    EXPECT_TRUE(page.IsActive());
    own.SetEnabled(true);
    EXPECT_EQ(ClicksAt({0, 0}), "b");
}

TEST_F(UiTest, TheNearerCanvasLiesInFront) {
    MakeButton("a", canvas, {200, 200});
    SceneObject& other = scene.Create("other");
    Canvas& second = other.Add<Canvas>();
    MakeButton("b", other, {200, 200});
    EXPECT_EQ(ClicksAt({0, 0}), "b");
    second.SetPlaneDistance(5);
    EXPECT_EQ(ClicksAt({0, 0}), "a");
    second.SetMode(CanvasMode::Overlay);
    EXPECT_EQ(ClicksAt({0, 0}), "b");
}

TEST_F(UiTest, OnlyTheHoleLetsTouchesThrough) {
    MakeButton("a", canvas, {1000, 1000});
    SceneObject& cover = Element("cover", canvas, {1100, 2400});
    HoleOverlay& overlay = cover.Add<HoleOverlay>();
    EXPECT_EQ(ClicksAt({0, 0}), "");
    SceneObject& hole = Element("hole", cover, {100, 100}, {200, 300});
    overlay.SetHole(&hole);
    EXPECT_EQ(ClicksAt({240, 300}), "a");
    EXPECT_EQ(ClicksAt({260, 300}), "");
    hole.SetLocalScale(2);
    EXPECT_EQ(ClicksAt({260, 300}), "a");
    hole.SetLocalScale(0);
    EXPECT_EQ(ClicksAt({200, 300}), "");
}

TEST_F(UiTest, AToggleTellsUnlessItIsSetSilently) {
    Toggle& toggle = Element("toggle", canvas, {100, 100}).Add<Toggle>();
    kept.push_back(toggle.OnValueChanged.Add([this](bool isOn) { clicks += isOn ? "+" : "-"; }));
    Click({0, 0});
    Click({0, 0});
    toggle.SetOnSilently(true);
    toggle.SetOn(true);
    EXPECT_TRUE(toggle.IsOn());
    EXPECT_EQ(clicks, "+-");
}

TEST_F(UiTest, ASliderFollowsTheFingerWithinItsRange) {
    Slider& slider = Element("slider", canvas, {200, 50}).Add<Slider>();
    slider.SetRange(10, 30);
    EXPECT_EQ(slider.Value(), 10);
    Down({0, 0});
    EXPECT_FLOAT_EQ(slider.Value(), 20);
    Move({50, 0});
    EXPECT_FLOAT_EQ(slider.Value(), 25);
    Move({900, 0});
    Up({900, 0});
    EXPECT_FLOAT_EQ(slider.Value(), 30);
}

TEST_F(UiTest, AnInputFieldTakesTextWhileItIsSelected) {
    InputField& field = Element("field", canvas, {200, 50}).Add<InputField>();
    *static_cast<int*>(RecordOf<InputField>().Find("_characterLimit")->In(static_cast<void*>(&field))) = 4;
    std::string ends;
    kept.push_back(field.OnSubmit.Add([&](const std::string& text) { ends += "submit " + text + " "; }));
    kept.push_back(field.OnEndEdit.Add([&](const std::string& text) { ends += "end " + text + " "; }));
    const auto type = [this](const char* keys) {
        input.TextEntered(keys);
        Frames();
    };
    type("no");
    EXPECT_EQ(field.Text(), "");
    Click({0, 0});
    type("Zoë");
    type("\b\bé\x03\xF0\x9F\x8D\x91xyz");
    EXPECT_EQ(field.Text(), "Zé\xF0\x9F\x8D\x91x");
    type("\x1d\x1d\b\x7f\x1d\x1dÄ\x1c\x1c\b");  // letters to the left and to the right of it
    EXPECT_EQ(field.Text(), "ÄZ");
    type("\b\bZé\nlost");
    EXPECT_EQ(std::exchange(ends, {}), "submit Zé end Zé ");
    type("no");
    EXPECT_EQ(field.Text(), "Zé");

    field.Focus();
    Click({0, 500});  // elsewhere
    Frames();
    EXPECT_EQ(std::exchange(ends, {}), "end Zé ");

    InputField& next = Element("next", canvas, {200, 50}, {0, -100}).Add<InputField>();
    *static_cast<bool*>(RecordOf<InputField>().Find("_hasLines")->In(static_cast<void*>(&next))) = true;
    Frames();
    field.Focus();
    type("\t");
    EXPECT_EQ(std::exchange(ends, {}), "end Zé ");
    type("two\nlines\t");
    EXPECT_EQ(next.Text(), "two\nlines");
    EXPECT_TRUE(field.IsEditing()) << "from the last one to the first";
    const Subscription mending = field.OnSubmit.Add([&](const std::string&) { field.Focus(); });
    type("\b\n");
    type("ë");
    EXPECT_EQ(field.Text(), "Zë");
    EXPECT_EQ(std::exchange(ends, {}), "submit Z ");

    field.Object().SetActive(false);
    EXPECT_EQ(ends, "end Zë ");
}

TEST_F(UiTest, WhatIsMarkedMakesRoomForTheNextLetter) {
    InputField& field = Element("field", canvas, {200, 50}).Add<InputField>();
    *static_cast<int*>(RecordOf<InputField>().Find("_characterLimit")->In(static_cast<void*>(&field))) = 4;
    const std::string markAll = "\x01", copy = "\x03", left = "\x1d", right = "\x1c", home = "\x02",
                      end = "\x05";
    const std::pair<std::string, const char*> cases[] = {
        {markAll + "Ben", "Ben"},       {markAll + copy + "\xC3\xA9", "\xC3\xA9"},
        {markAll + "\b", ""},           {markAll + "\x7f", ""},
        {markAll + left + "!", "!Zoe"}, {left + markAll + right + "!", "Zoe!"},
        {home + "!", "!Zoe"},           {markAll + home + end + "!", "Zoe!"}};
    for (const auto& [keys, text] : cases) {
        field.SetText("Zoe");
        field.Focus();
        input.TextEntered(keys);
        Frames();
        EXPECT_EQ(field.Text(), text) << testing::PrintToString(keys);
    }

    Frames(60);
    for (const bool isSecond : {false, true}) {
        Click({0, 0});
        Frames(6);
        EXPECT_EQ(field.HasSelection(), isSecond);
    }
    Frames(60);
    Click({0, 0});
    EXPECT_FALSE(field.HasSelection());
}

TEST_F(UiTest, AShapeIsKeptInsideOrAroundTheParent) {
    SceneObject& frame = Element("frame", canvas, {300, 100});
    SceneObject& icon = Element("icon", frame, {10, 10});
    AspectFit& fit = icon.Add<AspectFit>();
    fit.SetAspect(2);
    Frames();
    EXPECT_EQ(icon.Rect()->Size(), (Vec2{200, 100}));
    *static_cast<AspectMode*>(RecordOf<AspectFit>().Find("_mode")->In(static_cast<void*>(&fit))) =
        AspectMode::Around;
    Frames();
    EXPECT_EQ(icon.Rect()->Size(), (Vec2{300, 150}));
}

}  // namespace
}  // namespace vantrel

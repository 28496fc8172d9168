/*
 * Drives a scroll area with a made-up finger and wheel and checks where its list ends up. The
 * constructor puts the list at its top and runs a frame, so tests start from position 1 with that
 * already reported. The list hides 800 units, by which distances turn into positions. Beside plain
 * scrolling, the tests cover buttons in the list, areas within areas, pulls beyond an end and
 * switching off in the middle of a drag.
 */
#include "engine/ui/scroll_area.h"

#include "engine/ui/button.h"
#include "engine/ui/scroll_rect_fixed_handle.h"
#include "engine/ui/ui_fixture.h"

namespace vantrel {
namespace {

/// A window of 400 x 400 onto a list three times as high.
class ScrollAreaTest : public UiFixture {
protected:
    ScrollAreaTest() {
        scroll.SetContent(content);
        scroll.SetNormalizedPosition({0, 1});
        Frames();
    }
    float Position() const { return scroll.NormalizedPosition().y; }
    /// A finger's way up, a little each frame.
    void Drag(float from, float to, int frames) {
        // The finger stays down at the end, so the caller lifts it with Up. The frames between the
        // moves let the area measure a speed.
        Down({0, from});
        for (int i = 1; i <= frames; ++i) {
            Move({0, Lerp(from, to, static_cast<float>(i) / static_cast<float>(frames))});
            Frames();
        }
    }

    SceneObject& area = Element("area", canvas, {400, 400});
    SceneObject& content = Element("content", area, {400, 1200});
    ScrollArea& scroll = area.Add<ScrollArea>();
};

TEST_F(ScrollAreaTest, ShowsWhatIsAskedFor) {
    // Position 1 is an offset of 800. With the pivots in the middle the offset is 400 - y, so y is
    // -400; at 0.25 the offset is 200, and so is y.
    EXPECT_NEAR(content.LocalPosition().y, -400, 0.01);
    scroll.SetNormalizedPosition({1, 0.25f});
    EXPECT_NEAR(content.LocalPosition().y, 200, 0.01);
    EXPECT_EQ(content.LocalPosition().x, 0);  // it only runs up and down

    // Little content rests where its pivot is.
    content.Rect()->SetPivot({0.5f, 1});
    content.Rect()->SetSize({400, 100});
    Frames(60);
    EXPECT_NEAR(content.LocalPosition().y, 200, 0.01);
}

TEST_F(ScrollAreaTest, TheHandleShowsWhichPartIsInSight) {
    SceneObject& track = Element("track", area, {20, 400});
    SceneObject& handle = Element("handle", track, {20, 20});
    auto& bar = area.Add<ScrollRectFixedHandle>();
    // Writes a field through its description. The cast is unchecked, so the value must have
    // exactly the field's type, hence the Ref spelled out below.
    const auto set = [&bar](const char* field, auto value) {
        *static_cast<decltype(value)*>(
            RecordOf<ScrollRectFixedHandle>().Find(field)->In(static_cast<void*>(&bar))) = value;
    };
    set("_handle", Ref<SceneObject>(handle));
    const auto expect = [&](float low, float size) {
        Frames();
        EXPECT_NEAR(handle.Rect()->AnchorMin().y, low, 0.001);
        EXPECT_NEAR(handle.Rect()->Size().y, size, 0.1);
    };
    scroll.SetNormalizedPosition({0, 0.5f});
    // In sight is 400 of 1200, a third; half of the other two thirds lies below the handle.
    expect(1 / 3.0f, 400 / 3.0f);
    content.Rect()->SetSize({400, 8000});
    scroll.SetNormalizedPosition({0, 1});
    // A share of 400 / 8000 would be 20 units. The handle is kept at 40, a tenth of the track, and
    // so starts at 1 - 0.1.
    expect(0.9f, 40);  // never too small to be seen
    set("UseFixedSize", true);
    expect(0.8f, 80);
    content.Rect()->SetSize({400, 300});
    Frames();
    EXPECT_FALSE(handle.IsActive());
}

TEST_F(ScrollAreaTest, TellsHowFarAThingIsFromTheContentsPlace) {
    SceneObject& row = Element("row", content, {400, 100});
    row.SetLocalPosition({0, -250, 0});
    EXPECT_NEAR(GetRelativeContentPosition(scroll, row).y, 250, 0.01);
}

TEST_F(ScrollAreaTest, AButtonInItClicksAndScrolls) {
    Button& button = Element("button", content, {400, 1200}).Add<Button>();
    int clicks = 0;
    const Subscription kept = button.AddListener([&] { ++clicks; });
    Click({0, 0});
    Click({0, 300});  // outside the viewport
    EXPECT_EQ(clicks, 1);
    // The finger goes ten steps of 30. The first is spent on starting the drag, which leaves 270
    // for the list.
    Drag(-150, 150, 10);
    Up({0, 150});
    EXPECT_EQ(clicks, 1);
    const float after = content.LocalPosition().y;
    EXPECT_NEAR(after, -400 + 270, 1);  // all but what it took to become a drag
    Frames(200);
    EXPECT_GT(content.LocalPosition().y, after + 50);  // it swings on
    EXPECT_LE(Position(), 1);
}

TEST_F(ScrollAreaTest, ATouchStopsAMovingListAndPressesNothing) {
    Button& button = Element("button", content, {400, 1200}).Add<Button>();
    int clicks = 0;
    const Subscription kept = button.AddListener([&] { ++clicks; });
    Drag(-150, 0, 5);
    Up({0, 0});
    Frames(5);
    // This touch catches the list on its way; neither holding nor lifting the finger may then move
    // it on or click the button.
    Down({0, 0});
    const float caught = Position();
    Frames(30);
    EXPECT_EQ(Position(), caught);
    Up({0, 0});
    Frames(30);
    EXPECT_EQ(Position(), caught);
    EXPECT_EQ(clicks, 0);
    Click({0, 0});
    EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollAreaTest, AFingerThatHoldsAListCanStillTurnThePageAroundIt) {
    SceneObject& pages = Element("pages", canvas, {400, 400});
    SceneObject& strip = Element("strip", pages, {1200, 400});
    auto& around = pages.Add<ScrollArea>();
    around.SetContent(strip);
    for (const auto& [field, value] : {std::pair("_horizontal", true), std::pair("_vertical", false)})
        *static_cast<bool*>(RecordOf<ScrollArea>().Find(field)->In(static_cast<void*>(&around))) = value;
    area.SetParent(&strip);
    Frames();
    Drag(-150, 0, 5);
    Up({0, 0});
    Frames(5);
    // The list is caught while it runs up or down. The finger then goes sideways, which the list's
    // WantsDrag refuses and that of the pages accepts.
    Down({0, 0});
    for (int i = 1; i <= 10; ++i) {
        Move({static_cast<float>(-15 * i), 0});
        Frames();
    }
    EXPECT_TRUE(around.Dragging());
    EXPECT_FALSE(scroll.Dragging());
}

TEST_F(ScrollAreaTest, AListCanBePulledBeyondItsEndAndComesBack) {
    Drag(150, -150, 10);
    const float pulled = Position();
    // A pull of 270 shows as 270 * 400 / (270 + 800), about 101 units, and 101 / 800 puts the
    // position near 1.13.
    EXPECT_GT(pulled, 1.05f);
    EXPECT_LT(pulled, 1.25f);
    Frames(30);
    EXPECT_EQ(Position(), pulled);  // held
    // Taken up again on its way back, it does not jump.
    Up({0, -150});
    Frames(2);
    const float onItsWay = Position();
    Down({0, 0});
    Move({0, 26});
    EXPECT_NEAR(Position(), onItsWay, 0.01f);
    Up({0, 26});
    Frames(120);
    EXPECT_EQ(Position(), 1);

    scroll.SetMovement(ScrollMovement::Clamped);
    Drag(150, -150, 10);
    EXPECT_EQ(Position(), 1);
    Up({0, -150});
    scroll.SetMovement(ScrollMovement::Free);
    Drag(150, -150, 10);
    Up({0, -150});
    // Free content is not drawn back to an end but would run on with the speed of the drag.
    // Stopped, it stays at the full 270, which were not stretched.
    scroll.StopMovement();
    Frames(60);
    EXPECT_NEAR(Position(), 1 + 270.0f / 800, 0.01f);
}

TEST_F(ScrollAreaTest, TellsOfAMoveOnceAFrameWhoeverMadeIt) {
    std::vector<float> told;
    const Subscription kept = scroll.OnValueChanged.Add([&](Vec2 position) { told.push_back(position.y); });
    // This alone would be position 0.5, but it is replaced before a frame runs, so the listener
    // hears of 0.25 and nothing else.
    content.SetLocalPosition({0, 0});
    scroll.SetNormalizedPosition({0, 0.25f});
    Frames(5);
    EXPECT_EQ(told, (std::vector{0.25f}));
}

TEST_F(ScrollAreaTest, SwitchedOffItStandsStill) {
    Drag(-150, 0, 5);
    scroll.SetEnabled(false);
    const float position = Position();
    Move({0, 100});
    Up({0, 100});
    Drag(-150, 150, 5);
    Up({0, 150});
    scroll.SetEnabled(true);
    Frames(30);
    EXPECT_EQ(Position(), position);
    // Nothing is left of the drag that it was switched off in.
    scroll.SetNormalizedPosition({0, 1.1f});
    // If the area still took itself for dragged, Swing would not run and the list would stay at
    // 1.1.
    Frames(120);
    EXPECT_EQ(Position(), 1);
}

TEST_F(ScrollAreaTest, TheWheelMovesWhatCanMove) {
    SceneObject& inner = Element("inner", content, {400, 1200});
    ScrollArea& fixed = inner.Add<ScrollArea>();
    // The inner area's content is smaller than its window, so it has nothing to move and the wheel
    // must reach the outer list.
    fixed.SetContent(Element("little", inner, {400, 100}));
    Frames();
    Move({0, 1});
    input.WheelTurned(scene, 1);
    Frames(60);
    EXPECT_EQ(Position(), 1);  // it is at the top already
    input.WheelTurned(scene, -2);
    Frames();
    EXPECT_GT(Position(), 0.7f);  // it glides
    Frames(60);
    // Two steps of 160 units, out of the 800 that are hidden.
    EXPECT_NEAR(Position(), 1 - 320 / 800.f, 0.001);
    input.WheelTurned(scene, -99);
    Frames(90);
    EXPECT_NEAR(Position(), 0, 0.001);
    Move({0, 300});
    input.WheelTurned(scene, 5);  // beside it
    Frames(60);
    EXPECT_NEAR(Position(), 0, 0.001);
}

}  // namespace
}  // namespace vantrel

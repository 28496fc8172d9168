#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/draw_order.h"
#include "engine/scene/scene.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_area.h"

namespace vantrel {
namespace {

class UiTest : public testing::Test {
protected:
    UiTest() { canvas.Add<Canvas>(); }

    SceneObject& Element(const std::string& name, SceneObject& parent, Vec2 size, Vec2 position = {}) {
        SceneObject& object = parent.AddChild(name);
        object.AddRect().SetSizeDelta(size);
        object.Rect()->SetAnchoredPosition(position);
        return object;
    }
    Button& MakeButton(const std::string& name, SceneObject& parent, Vec2 size, Vec2 position = {}) {
        SceneObject& object = Element(name, parent, size, position);
        object.Add<Image>();
        Button& button = object.Add<Button>();
        kept.push_back(button.AddListener([this, name] { clicks += name; }));
        return button;
    }
    void Click(Vec2 place) {
        input.PointerDown(scene, place * 0.01f);
        input.PointerUp(scene, place * 0.01f);
    }
    void Frame() {
        clock.Step(0.016);
        scene.StartNew();
        scene.Update();
        scene.LateUpdate();
        scene.Layout();
        scene.EndFrame();
    }

    Clock clock;
    Camera camera;
    DrawOrder order;
    Input input{order};
    Scene scene{Engine{.clock = &clock, .camera = &camera, .input = &input}};
    SceneObject& canvas = scene.Create("canvas");
    Subscriptions kept;
    std::string clicks;
};

TEST_F(UiTest, TheTopmostElementGetsTheTouch) {
    MakeButton("a", canvas, {200, 200});
    Button& b = MakeButton("b", canvas, {100, 100});
    Click({0, 0});
    Click({80, 0});
    Click({300, 0});
    EXPECT_EQ(clicks, "ba");
    b.SetInteractable(false);  // still in the way
    Click({0, 0});
    EXPECT_EQ(clicks, "ba");
    CanvasGroup& group = b.Object().Add<CanvasGroup>();
    group.SetBlocksTouches(false);
    Click({0, 0});
    EXPECT_EQ(clicks, "baa");
    group.SetBlocksTouches(true);
    group.SetInteractable(false);
    b.SetInteractable(true);
    Click({0, 0});
    EXPECT_EQ(clicks, "baa");

    // Down on one and up on the other is no click.
    input.PointerDown(scene, {0.8f, 0});
    input.PointerUp(scene, {0, 0});
    EXPECT_EQ(clicks, "baa");
}

TEST_F(UiTest, AListenerMayEndItsOwnButton) {
    Button& a = MakeButton("a", canvas, {200, 200});
    kept.push_back(a.AddListener([&] { a.Object().Destroy(); }));
    kept.push_back(a.AddListener([this] { clicks += "!"; }));
    Click({0, 0});
    Frame();
    Click({0, 0});
    EXPECT_EQ(clicks, "a!");
}

TEST_F(UiTest, AButtonInAScrollAreaClicksAndScrolls) {
    SceneObject& area = Element("area", canvas, {400, 400});
    area.Add<Image>();
    area.Add<RectMask>();
    SceneObject& content = Element("content", area, {400, 1200});
    MakeButton("a", content, {400, 1200});
    ScrollArea& scroll = area.Add<ScrollArea>();
    scroll.SetContent(content);
    scroll.SetNormalizedPosition({0, 1});
    EXPECT_NEAR(content.LocalPosition().y, -400, 0.01);
    Click({0, 0});
    Click({0, 300});  // outside the mask
    EXPECT_EQ(clicks, "a");
    input.PointerDown(scene, {0, 0});
    for (int i = 1; i <= 10; ++i) {
        Frame();
        input.PointerMoved(scene, {0, static_cast<float>(i) * 0.1f});
    }
    input.PointerUp(scene, {0, 1});
    EXPECT_EQ(clicks, "a");
    const float after = content.LocalPosition().y;
    EXPECT_GT(after, -340);
    for (int i = 0; i < 200; ++i) Frame();
    EXPECT_GT(content.LocalPosition().y, after);  // it swings on
    EXPECT_LE(content.LocalPosition().y, 400.1f);
}

TEST_F(UiTest, GroupsPlaceTheirChildren) {
    SceneObject& row = Element("row", canvas, {600, 100});
    LayoutGroup& group = row.Add<LayoutGroup>();
    group.SetSpacing({20, 20});
    SceneObject& a = Element("a", row, {100, 50});
    SceneObject& b = Element("b", row, {200, 50});
    SceneObject& hidden = Element("c", row, {200, 50});
    hidden.SetActive(false);
    Frame();
    EXPECT_EQ(a.LocalPosition().XY(), (Vec2{-110, 0}));
    EXPECT_EQ(b.LocalPosition().XY(), (Vec2{60, 0}));
    hidden.SetActive(true);
    Frame();
    EXPECT_EQ(a.LocalPosition().XY(), (Vec2{-220, 0}));
    row.Remove(group);
    a.Rect()->SetSize({300, 50});
    Frame();
    EXPECT_EQ(b.LocalPosition().XY(), (Vec2{-50, 0}));
}

TEST_F(UiTest, TheScreenIsAsHighAsTheWindowShows) {
    camera.SetPixels({1100, 3000});
    Frame();
    EXPECT_EQ(canvas.Rect()->Size(), (Vec2{1100, 3000}));
    camera.SetPixels({3000, 1000});
    Frame();
    EXPECT_EQ(canvas.Rect()->Size(), (Vec2{1100, 2400}));
}

}  // namespace
}  // namespace vantrel

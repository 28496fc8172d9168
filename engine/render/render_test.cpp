#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/render/draw_groups.h"
#include "engine/render/particle_system.h"
#include "engine/render/renderer.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/texture.h"
#include "engine/render/window.h"
#include "engine/scene/scene.h"

namespace vantrel {
namespace {

class RenderTest : public testing::Test {
protected:
    SpriteRenderer& Add(const std::string& name, SceneObject* parent = nullptr, Color color = {}) {
        SpriteRenderer& sprite = scene.Create(name, parent).Add<SpriteRenderer>();
        sprite.SetSprite(&white);
        sprite.SetColor(color);
        return sprite;
    }
    std::string Names() {
        DrawOrder order;
        order.Refresh(scene);
        std::string names;
        for (const auto& entry : order.Entries()) names += entry.drawable->Object().Name();
        return names;
    }

    Texture pixel{1, 1, PixelFormat::Rgba, [] { return std::string(4, '\xff'); }};
    Sprite white{"white", &pixel, {{0, 0}, {1, 1}}, {200, 200}, {{0, 0}, {1, 1}}, {}, {}};
    Clock clock;
    Random random;
    Scene scene{Engine{.clock = &clock, .random = &random}};
};

TEST_F(RenderTest, LayerThenOrderThenDepthThenTree) {
    Add("a");
    Add("b").SetSorting(SortingLayer::Popups, -5);
    Add("c").Object().SetLocalPosition({0, 0, 1});
    Add("d").SetSorting(SortingLayer::Default, 3);
    SpriteRenderer& e = Add("e");
    EXPECT_EQ(Names(), "caedb");
    e.SetSorting(SortingLayer::Default, -1);
    EXPECT_EQ(Names(), "ecadb");
    scene.Find("a")->SetActive(false);
    scene.Find("d")->Destroy();
    EXPECT_EQ(Names(), "ecb");
}

TEST_F(RenderTest, AGroupStaysTogether) {
    SceneObject& tile = scene.Create("tile");
    tile.Add<SortingGroup>().SetSorting(SortingLayer::Default, 1);
    Add("i", &tile).SetSorting(SortingLayer::System, 9);
    Add("f", &tile);
    SceneObject& inner = tile.AddChild("inner");
    inner.Add<SortingGroup>().SetSorting(SortingLayer::Default, 2);
    Add("x", &inner);
    Add("y").SetSorting(SortingLayer::Default, 2);
    Add("z");
    EXPECT_EQ(Names(), "zfxiy");
}

class HidingGroup : public SortingGroup {
public:
    bool HidesWhenOff() const override { return true; }

private:
    BOOST_DESCRIBE_CLASS(HidingGroup, (SortingGroup), (), (), ())
};

TEST_F(RenderTest, AGroupThatIsOffHidesOrLetsGo) {
    SceneObject& page = scene.Create("page");
    page.Add<CanvasGroup>();
    HidingGroup& hiding = page.Add<HidingGroup>();
    Add("a", &page);
    SceneObject& tile = scene.Create("tile");
    SortingGroup& plain = tile.Add<SortingGroup>();
    Add("b", &tile);
    Add("c");
    hiding.SetEnabled(false);
    plain.SetEnabled(false);
    EXPECT_EQ(Names(), "bc");
    hiding.SetEnabled(true);
    EXPECT_EQ(Names(), "abc");
}

TEST_F(RenderTest, APictureShowsWhatLiesInFront) {
    Window window({.size = {110, 240}, .isVisible = false});
    Camera camera;
    camera.SetPixels(window.PixelSize());
    DrawOrder order;
    Renderer renderer(camera, order);
    Add("red", nullptr, {1, 0, 0, 1});
    SceneObject& group = scene.Create("group");
    group.Add<CanvasGroup>().SetAlpha(0.5f);
    Add("green", &group, {0, 1, 0, 1}).Object().SetLocalPosition({1, 0});
    SceneObject& mask = scene.Create("mask");
    mask.AddRect().SetSizeDelta({2, 1});
    mask.SetLocalPosition({0, 5});
    mask.Add<RectMask>();
    Add("blue", &mask, {0, 0, 1, 1});
    renderer.Draw(scene);

    const Picture picture = renderer.Read();
    const auto at = [&](Vec2 world) {
        const Vec2 pixel = camera.ToPixel(world);
        return picture.At(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
    };
    const auto expect = [&](Vec2 world, Color color) {
        const Color found = at(world);
        EXPECT_NEAR(found.r, color.r, 0.02) << world.x << "," << world.y;
        EXPECT_NEAR(found.g, color.g, 0.02) << world.x << "," << world.y;
        EXPECT_NEAR(found.b, color.b, 0.02) << world.x << "," << world.y;
    };
    expect({-0.5f, 0}, {1, 0, 0});
    expect({0.5f, 0}, {0.5f, 0.5f, 0});
    expect({1.5f, 0}, {0, 0.5f, 0});
    expect({0, 5}, {0, 0, 1});
    expect({0, 5.8f}, {0, 0, 0});
    EXPECT_LE(renderer.DrawCalls(), 2);

    // What a snapshot holds does not move until it is drawn anew.
    SceneObject& still = scene.Create("still");
    Snapshot& snapshot = still.Add<Snapshot>();
    SpriteRenderer& hill = Add("hill", &still, {1, 1, 0, 1});
    hill.Object().SetLocalPosition({0, -5});
    renderer.Draw(scene);
    hill.Object().SetLocalPosition({0, 9});
    renderer.Draw(scene);
    EXPECT_GT(renderer.Read().At(55, 170).r, 0.9);
    snapshot.Refresh();
    renderer.Draw(scene);
    EXPECT_LT(renderer.Read().At(55, 170).r, 0.1);
}

TEST_F(RenderTest, ParticlesKeepTheirPlacesAndEnd) {
    ParticleSystem& system = scene.Create("petals").Add<ParticleSystem>();
    system._life = {1, 2};
    system._rate = 10;
    system._duration = 1;
    system.Play();
    for (int i = 0; i < 10; ++i) {
        clock.Step(0.1);
        scene.StartNew();
        scene.Update();
    }
    EXPECT_NEAR(static_cast<double>(system.Particles().size()), 10, 1);
    EXPECT_TRUE(system.IsAlive());
    for (int i = 0; i < 21; ++i) {
        clock.Step(0.1);
        scene.Update();
    }
    EXPECT_FALSE(system.IsAlive());
}

}  // namespace
}  // namespace vantrel

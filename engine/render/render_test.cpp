#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/render/draw_groups.h"
#include "engine/render/particle_system.h"
#include "engine/render/renderer.h"
#include "engine/render/shockwave.h"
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
    Scene scene{Engine{.clock = &clock, .decoration = &random}};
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

/// Draws into a picture of 110 by 240 pixels: ten pixels are one unit.
class PictureTest : public RenderTest {
protected:
    void Expect(Vec2 world, Color color) {
        const Vec2 pixel = camera.ToPixel(world);
        const Color found = renderer.Read().At(static_cast<int>(pixel.x), static_cast<int>(pixel.y));
        EXPECT_NEAR(found.r, color.r, 0.02) << world.x << "," << world.y;
        EXPECT_NEAR(found.g, color.g, 0.02) << world.x << "," << world.y;
        EXPECT_NEAR(found.b, color.b, 0.02) << world.x << "," << world.y;
    }

    Window window{{.size = {110, 240}, .isVisible = false}};
    Camera camera = [this] {
        Camera fitting;
        fitting.SetPixels(window.PixelSize());
        return fitting;
    }();
    DrawOrder order;
    Renderer renderer{camera, order};
};

TEST_F(PictureTest, ShowsWhatLiesInFront) {
    Add("red", nullptr, {1, 0, 0, 1});
    SceneObject& group = scene.Create("group");
    group.Add<CanvasGroup>().SetAlpha(0.5f);
    Add("green", &group, {0, 1, 0, 1}).Object().SetLocalPosition({1, 0});
    SceneObject& mask = scene.Create("mask");
    mask.AddRect().SetSizeDelta({2, 1});
    mask.SetLocalPosition({0, 5});
    mask.Add<RectMask>();
    Add("blue", &mask, {0, 0, 1, 1});
    Add("out of the mask", &mask).Object().SetLocalPosition({0, 3});
    renderer.Draw(scene);

    Expect({-0.5f, 0}, {1, 0, 0});
    Expect({0.5f, 0}, {0.5f, 0.5f, 0});
    Expect({1.5f, 0}, {0, 0.5f, 0});
    Expect({0, 5}, {0, 0, 1});
    Expect({0, 5.8f}, {0, 0, 0});
    EXPECT_EQ(renderer.DrawCalls(), 2);
    EXPECT_EQ(renderer.Collect(scene).Vertices().size(), 3u * 4);
}

TEST_F(PictureTest, AWaveBendsWhatLiesInItsRing) {
    Add("square", nullptr, {1, 0, 0, 1});  // one unit to each side
    SceneObject& wave = scene.Create("wave");
    wave.Add<ShockwaveEffect>();
    renderer.Draw(scene);
    Expect({0, 0.9f}, {1, 0, 0});
    Expect({0, 1.25f}, {1, 0, 0});  // pushed out
    Expect({0, 4}, {0, 0, 0});
    wave.SetActive(false);
    renderer.Draw(scene);
    Expect({0, 1.25f}, {0, 0, 0});
}

TEST_F(PictureTest, ASnapshotIsDrawnAgainOnlyWhenItChanges) {
    SceneObject& still = scene.Create("still");
    still.Add<Snapshot>();
    SpriteRenderer& hill = Add("hill", &still, {1, 1, 0, 1});
    const auto draw = [&] {
        renderer.Draw(scene);
        return renderer.DrawCalls();
    };
    EXPECT_EQ(draw(), 2);
    EXPECT_EQ(draw(), 1);
    const size_t bytes = renderer.TextureBytes();
    renderer.ForgetUnused();
    EXPECT_LT(renderer.TextureBytes(), bytes);
    EXPECT_EQ(draw(), 1) << "the snapshot itself is seen";
    Expect({0, 0}, {1, 1, 0});
    hill.Object().SetLocalPosition({0, 5});
    EXPECT_EQ(draw(), 2);
    Expect({0, 0}, {0, 0, 0});
    Expect({0, 5}, {1, 1, 0});
    still.Add<CanvasGroup>().SetAlpha(0.5f);
    EXPECT_EQ(draw(), 2);
    Expect({0, 5}, {0.5f, 0.5f, 0});

    // Another one in its place shows nothing of it.
    still.Destroy();
    scene.EndFrame();
    SceneObject& next = scene.Create("next");
    next.Add<Snapshot>();
    Add("lake", &next, {0, 0, 1, 1});
    draw();
    Expect({0, 5}, {0, 0, 0});
    Expect({0, 0}, {0, 0, 1});
}

TEST_F(PictureTest, ASnapshotCoversOnlyWhatItShows) {
    const auto addStill = [&](const char* name, Color color, Vec2 place) {
        SceneObject& still = scene.Create(name);
        still.Add<Snapshot>();
        Add("hill", &still, color).Object().SetLocalPosition(place);
    };
    SpriteRenderer& wall = Add("wall", nullptr, {0, 0, 1, 1});
    wall.SetSize({4, 12});
    addStill("far", {1, 1, 0, 1}, {0, 5});
    addStill("near", {1, 0, 0, 1}, {0, 3});
    for (const Color behind : {Color{0, 0, 1, 1}, Color{0, 0, 0, 1}}) {
        renderer.Draw(scene);
        Expect({0, 5}, {1, 1, 0});
        Expect({0, 3}, {1, 0, 0});
        Expect({0, -5}, behind);
        wall.Object().SetActive(false);
    }
}

/// Covers the whole screen.
class Shade : public Drawable {
public:
    Box LocalBounds() const override { return {{-10, -20}, {10, 20}}; }
    void Draw(DrawList& list, Color color) override {
        list.AddColor(Object().World(), LocalBounds(), PackColor(color));
    }

private:
    BOOST_DESCRIBE_CLASS(Shade, (Drawable), (), (), ())
};

TEST_F(PictureTest, WhatLiesInTheDarkIsDrawnAgainAfterAMoment) {
    const auto draw = [&] {
        renderer.Draw(scene);
        return renderer.DrawCalls();
    };
    const auto addShade = [&](const char* name, float alpha) -> Shade& {
        Shade& shade = scene.Create(name).Add<Shade>();
        shade.SetColor({0, 0, 0, alpha});
        return shade;
    };
    SpriteRenderer& koi = Add("koi");
    addShade("evening", 0.8f);
    Shade& night = addShade("night", 0.8f);
    SpriteRenderer& popup = Add("popup", nullptr, {1, 0, 0, 1});
    EXPECT_EQ(draw(), 3);
    koi.Object().SetLocalPosition({0, 5});
    popup.Object().SetLocalPosition({0, -5});
    EXPECT_EQ(draw(), 2);
    Expect({0, 0}, {0.04f, 0.04f, 0.04f});
    Expect({0, -5}, {1, 0, 0});
    clock.Step(1);
    EXPECT_EQ(draw(), 3);
    Expect({0, 5}, {0.04f, 0.04f, 0.04f});

    // Once the night is going, everything is seen as it is.
    koi.Object().SetLocalPosition({0, 8});
    night.SetAlpha(0.5f);
    EXPECT_EQ(draw(), 3);
    Expect({0, 8}, {0.1f, 0.1f, 0.1f});

    // Two shades with something between them leave light enough for that.
    night.SetAlpha(0.8f);
    popup.SetSorting(SortingLayer::Default, 1);
    night.SetSorting(SortingLayer::Default, 2);
    draw();
    EXPECT_EQ(draw(), 4);
    Expect({0, -5}, {0.2f, 0, 0});
}

TEST_F(PictureTest, EachPictureComesFromItsOwnTexture) {
    constexpr int Count = 11;
    std::vector<std::unique_ptr<Texture>> textures;
    std::vector<Sprite> sprites(Count, white);
    const auto shade = [](int i) { return static_cast<char>(20 * (i + 1)); };
    for (int i = 0; i < Count; ++i) {
        const auto load = [color = shade(i)] { return std::string{color, '\0', '\0', '\xff'}; };
        textures.push_back(std::make_unique<Texture>(1, 1, PixelFormat::Rgba, load));
        sprites[static_cast<size_t>(i)].texture = textures.back().get();
    }
    for (int round = 0; round < 2; ++round) {
        for (int i = 0; i < Count; ++i) {
            SpriteRenderer& sprite = Add("dot");
            sprite.SetSprite(&sprites[static_cast<size_t>(i)]);
            sprite.SetSize({0.8f, 0.8f});
            sprite.Object().SetLocalPosition({static_cast<float>(i) - 5, static_cast<float>(round)});
        }
    }
    renderer.Draw(scene);
    for (int i = 0; i < Count; ++i) {
        for (float y : {0.0f, 1.0f}) {
            Expect({static_cast<float>(i) - 5, y},
                   {static_cast<float>(static_cast<uint8_t>(shade(i))) / 255, 0, 0});
        }
    }
}

TEST_F(PictureTest, WhatIsDrawnSmallShowsTheMeanOfItsPixels) {
    constexpr int Size = 64;  // four times as many as are seen
    const auto load = [] {
        std::string pixels;
        for (int i = 0; i < Size * Size; ++i) {
            const int x = i % Size, y = i / Size;
            const char dots = (x + y) % 2 == 0 ? '\xff' : '\0';
            pixels += x < Size / 2 ? std::string{dots, '\0', y % 2 == 0 ? '\xff' : '\0', '\xff'}
                                   : std::string(4, '\xff');
        }
        return pixels;
    };
    const Texture texture{Size, Size, PixelFormat::Rgba, load};
    Sprite sprite = white;
    sprite.texture = &texture;
    SpriteRenderer& dots = Add("dots");
    dots.SetSprite(&sprite);
    dots.SetSize({1.6f, 1.6f});
    renderer.Draw(scene);
    for (const float y : {-0.5f, 0.5f}) {
        Expect({-0.5f, y}, {0.5f, 0, 0.5f});
        Expect({0.5f, y}, {1, 1, 1});
    }
}

TEST_F(PictureTest, MaterialsGreyAndGlow) {
    Add("behind", nullptr, {0, 0, 1, 1}).SetSize({10, 1});
    Material grey, light;
    grey.SetFloat("_Grey", 1);
    light.SetFloat("_Light", 1);
    SpriteRenderer& greyed = Add("grey", nullptr, {1, 0, 0, 1});
    greyed.Object().SetLocalPosition({-3, 0});
    greyed.SetMaterial(grey);
    SpriteRenderer& glowing = Add("glow", nullptr, {1, 0, 0, 1});
    glowing.SetMaterial(light);
    Add("plain", nullptr, {1, 0, 0, 1}).Object().SetLocalPosition({3, 0});
    renderer.Draw(scene);
    Expect({-3, 0}, {0.3f, 0.3f, 0.3f});
    Expect({0, 0}, {1, 0, 1});
    Expect({3, 0}, {1, 0, 0});
}

TEST_F(RenderTest, OrdersBeyondTheRangeStayAtItsEnd) {
    Add("a").SetSorting(SortingLayer::Default, int64_t{-2147483647} - 20);
    Add("b").SetSorting(SortingLayer::Default, int64_t{1} << 40);
    Add("c");
    EXPECT_EQ(Names(), "acb");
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

TEST_F(RenderTest, ABurstComesOnceFromEachSystemBelow) {
    SceneObject& effect = scene.Create("effect");
    effect.SetActive(false);
    const auto add = [](SceneObject& object) {
        ParticleSystem& system = object.Add<ParticleSystem>();
        system._burst = 3;
        return Ref<ParticleSystem>(system);
    };
    const auto top = add(effect), deep = add(effect.AddChild("without particles").AddChild("deep"));
    effect.SetActive(true);
    EXPECT_EQ(top->Living(), 3);
    EXPECT_EQ(deep->Living(), 3);
    top->Play();
    EXPECT_EQ(deep->Living(), 6);
    // A pooled effect that comes again has nothing left of its last time.
    effect.SetActive(false);
    effect.SetActive(true);
    EXPECT_EQ(deep->Living(), 3);
}

}  // namespace
}  // namespace vantrel

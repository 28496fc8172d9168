/*
 * Draws into a fresh list and checks the vertices: what they cover, which part of the texture they
 * use, and which texture the batch names. The image is 200 x 200 around the canvas origin, so a
 * tenth of the picture is 20 canvas units. Private fields are written by their reflected names.
 */
#include "engine/ui/image.h"

#include "engine/render/draw_list.h"
#include "engine/render/texture.h"
#include "engine/ui/polygon_image.h"
#include "engine/ui/ui_fixture.h"

namespace vantrel {
namespace {

/// A picture of 100 x 100 whose outer tenths are empty, so that the texture holds only what lies between.
class ImageTest : public UiFixture {
protected:
    ImageTest() {
        sprite.texture = &texture;
        sprite.size = {100, 100};
        sprite.visible = {{0.1f, 0.1f}, {0.9f, 0.9f}};
        // Width, height and starting points differ, so mixed-up axes or edges show in the numbers.
        sprite.uv = {{0.2f, 0.4f}, {0.4f, 0.8f}};
        // The image keeps the pointer, so a test may still change the sprite's borders or name.
        image.SetSprite(&sprite);
    }
    // The cast goes through void*, so nothing checks T: it has to be exactly the field's type, as
    // ImageType is for _type.
    template <class T>
    void Set(const char* field, T value) {
        *static_cast<T*>(RecordOf<Image>().Find(field)->In(static_cast<void*>(&image))) = value;
    }
    /// What is covered, in canvas units, and with which part of the texture.
    std::pair<Box, Box> Drawn() {
        DrawList list;
        list.Clear(camera.Visible());
        image.Draw(list, {});
        // Both boxes start inside out, so the first vertex sets all their edges.
        std::pair<Box, Box> drawn{{{1e6f, 1e6f}, {-1e6f, -1e6f}}, {{1e6f, 1e6f}, {-1e6f, -1e6f}}};
        const auto include = [](Box& box, Vec2 p) {
            box = {{std::min(box.min.x, p.x), std::min(box.min.y, p.y)},
                   {std::max(box.max.x, p.x), std::max(box.max.y, p.y)}};
        };
        for (const Vertex& vertex : list.Vertices()) {
            include(drawn.first, vertex.position / Canvas::WorldPerUnit);
            include(drawn.second, vertex.uv);
        }
        return drawn;
    }

    Texture texture{100, 100, PixelFormat::Rgba, nullptr};
    Sprite sprite;
    Image& image = Element("image", canvas, {200, 200}).Add<Image>();
};

TEST_F(ImageTest, APolygonLeavesItsCornersOut) {
    auto& polygon = Element("polygon", canvas, {200, 200}).Add<PolygonImage>();
    polygon.SetSprite(&sprite);
    const auto area = [&](std::vector<Vec2> outline) {
        *static_cast<std::vector<Vec2>*>(
            RecordOf<PolygonImage>().Find("_outline")->In(static_cast<void*>(&polygon))) = std::move(outline);
        DrawList list;
        list.Clear(camera.Visible());
        polygon.Draw(list, {});
        const auto vertices = list.Vertices();
        float sum = 0;  // of all quads, by their corners
        for (size_t quad = 0; quad < vertices.size(); quad += 4) {
            for (size_t i = 0; i < 4; ++i) {
                // Signed area from the cross products of neighbouring corners. A clockwise quad
                // counts below zero, so a wrong winding fails as well; two equal corners add
                // nothing.
                const Vec2 a = vertices[quad + i].position, b = vertices[quad + (i + 1) % 4].position;
                sum += (a.x * b.y - a.y * b.x) / 2;
            }
        }
        return sum / (Canvas::WorldPerUnit * Canvas::WorldPerUnit);
    };
    // The visible 0.8 of 200 on both axes.
    const float whole = 160 * 160;  // what the texture holds
    EXPECT_NEAR(area({}), whole, 1);
    EXPECT_NEAR(area({{0, 0}, {1, 0}, {1, 1}, {0, 1}}), whole, 1);
    EXPECT_NEAR(area({{0.1f, 0.1f}, {0.9f, 0.1f}, {0.9f, 0.9f}}), whole / 2, 1);
    // The two lower corners are gone, triangles with legs of 0.4: 2 * 0.08 out of 0.64 is a
    // quarter.
    EXPECT_NEAR(area({{0.1f, 0.5f}, {0.5f, 0.1f}, {0.9f, 0.5f}, {0.9f, 0.9f}, {0.1f, 0.9f}}), whole * 0.75f,
                1);
}

TEST_F(ImageTest, AFilledPictureIsCutNotSqueezed) {
    struct Case {
        FillMethod method;
        bool fromEnd;
        float amount;
        Box place, uv;
    };
    // At 0.3 from the left the cut is at -100 + 60 = -40. Within the visible part that is (0.3 -
    // 0.1) / 0.8 = 0.25, so u ends at 0.2 + 0.25 * 0.2 = 0.25.
    const Case cases[] = {
        {FillMethod::Horizontal, false, 1, {{-80, -80}, {80, 80}}, {{0.2f, 0.4f}, {0.4f, 0.8f}}},
        {FillMethod::Horizontal, false, 0.3f, {{-80, -80}, {-40, 80}}, {{0.2f, 0.4f}, {0.25f, 0.8f}}},
        {FillMethod::Horizontal, true, 0.3f, {{40, -80}, {80, 80}}, {{0.35f, 0.4f}, {0.4f, 0.8f}}},
        {FillMethod::Vertical, false, 0.3f, {{-80, -80}, {80, -40}}, {{0.2f, 0.7f}, {0.4f, 0.8f}}},
        {FillMethod::Vertical, true, 0.3f, {{-80, 40}, {80, 80}}, {{0.2f, 0.4f}, {0.4f, 0.5f}}},
        {FillMethod::Radial, false, 0.5f, {{0, -80}, {80, 80}}, {{0.3f, 0.4f}, {0.4f, 0.8f}}},
        {FillMethod::Radial, true, 0.5f, {{-80, -80}, {0, 80}}, {{0.2f, 0.4f}, {0.3f, 0.8f}}},
    };
    Set("_type", ImageType::Filled);
    for (const Case& c : cases) {
        SCOPED_TRACE(testing::Message()
                     << "method " << static_cast<int>(c.method) << " from end " << c.fromEnd);
        Set("_fillMethod", c.method);
        Set("_fillFromEnd", c.fromEnd);
        image.SetFillAmount(c.amount);
        const auto [place, uv] = Drawn();
        // Scaled so that the one tolerance of 0.1 means 0.0001 in the texture.
        const float is[] = {place.min.x,     place.min.y,     place.max.x,     place.max.y,
                            uv.min.x * 1000, uv.min.y * 1000, uv.max.x * 1000, uv.max.y * 1000};
        const float wanted[] = {c.place.min.x,     c.place.min.y,     c.place.max.x,     c.place.max.y,
                                c.uv.min.x * 1000, c.uv.min.y * 1000, c.uv.max.x * 1000, c.uv.max.y * 1000};
        for (size_t i = 0; i < 8; ++i) EXPECT_NEAR(is[i], wanted[i], 0.1f) << i;
    }
}

/// What covers its middle lets it shine through while both fade.
TEST_F(ImageTest, AHollowPictureLacksItsMiddleUnlessItFades) {
    // Borders of 20 at scale 1 leave a middle from -80 to 80, which holds the origin.
    sprite.borderMin = sprite.borderMax = {20, 20};
    Set("_isHollow", true);
    const auto coversMiddle = [&](float alpha) {
        DrawList list;
        list.Clear(camera.Visible());
        image.Draw(list, {1, 1, 1, alpha});
        const auto vertices = list.Vertices();
        for (size_t quad = 0; quad < vertices.size(); quad += 4) {
            if (Box{vertices[quad].position, vertices[quad + 2].position}.Contains({})) return true;
        }
        // An empty list counts as covered, or the first check would pass when nothing at all was
        // drawn.
        return vertices.empty();
    };
    EXPECT_FALSE(coversMiddle(1));
    EXPECT_TRUE(coversMiddle(0.9f));
}

TEST_F(ImageTest, WhiteNeedsNoTextureUnlessItsMaterialDoes) {
    sprite.name = "white";
    const auto textureOf = [&] {
        DrawList list;
        list.Clear(camera.Visible());
        image.Draw(list, {});
        return list.Batches().at(0).texture;
    };
    EXPECT_EQ(textureOf(), nullptr);
    // A value of its own makes the material no longer plain, so the picture is needed although the
    // sprite is still called white.
    image.GetMaterial().SetFloat("_Grey", 1);
    EXPECT_EQ(textureOf(), &texture);
}

}  // namespace
}  // namespace vantrel

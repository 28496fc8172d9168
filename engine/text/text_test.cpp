/*
 * Tests labels, fonts and number formats with two small fonts that are baked once for the suite.
 * Each test builds labels in a scene of its own, and most judge them by the vertices that they
 * draw, four to a quad, or by their preferred size. A field without a setter is written through
 * the class description by `Set`.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/records/message_pack.h"
#include "engine/render/draw_list.h"
#include "engine/render/texture.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/text/font.h"
#include "engine/text/font_baker.h"
#include "engine/text/label.h"
#include "engine/text/number_format.h"
#include "engine/text/text_renderer.h"
#include "test_support/log_recorder.h"
#include "test_support/text_assets.h"

namespace vantrel {
namespace {

/// With one picture, twice as wide as it is high, that also paints carets.
struct PictureAssets : TextAssets {
    // "white" gives the same sprite, so that carets and selections show up among the drawn
    // pictures.
    const Sprite* FindSprite(std::string_view name) override {
        return name == "koi" || name == "white" ? &koi : nullptr;
    }

    Texture page{1, 1, PixelFormat::Rgba, {}};
    Sprite koi{"koi", &page, {{0, 0}, {1, 1}}, {80, 40}, {{0, 0}, {1, 1}}, {}, {}};
};

// The renderer is new for each test, so glyphs made in one don't help the next. `scene` holds
// pointers to the members above it and stands last, so that it is destroyed first.
class LabelTest : public testing::Test {
protected:
    // Quicksand gets small letters, the blank and angle brackets, RocknRoll just three letters.
    // Any other character isn't prepared, which the tests of the share and of fallbacks rely on.
    static void SetUpTestSuite() {
        const std::filesystem::path fonts = "/usr/share/fonts/truetype";
        AddFont("Quicksand", fonts / "quicksand/Quicksand-Bold.ttf", "abcdefghijklmnopqrstuvwxyz <>");
        AddFont("RocknRoll", fonts / "rocknroll/RocknRollOne-Regular.ttf", "abc");
    }
    static void AddFont(const std::string& name, const std::filesystem::path& file, const char* letters) {
        const auto font = ReadFile(file);
        ASSERT_TRUE(font);
        const auto baked = BakeFont(*font, letters, nullptr);
        ASSERT_TRUE(baked);
        assets.data["fonts/" + name] = ToMessagePack(baked->file);
        assets.data["fontFields/" + name] = baked->distances;
        assets.data["fontOutlines/" + name] = *font;
    }

    Label& Make(const std::string& text, Vec2 size = {400, 100}) {
        SceneObject& object = scene.Create("label");
        object.AddRect().SetSizeDelta(size);
        Label& label = object.Add<Label>();
        label.SetText(text);
        return label;
    }
    // Draws into a wide clip box and copies the vertices, since the list ends with the call.
    static std::vector<Vertex> Drawn(Label& label) {
        DrawList list;
        list.Clear({{-1000, -1000}, {1000, 1000}});
        label.Draw(list, {});
        return {list.Vertices().begin(), list.Vertices().end()};
    }
    static int Quads(Label& label) { return static_cast<int>(Drawn(label).size() / 4); }
    static float DrawnWidth(Label& label) {
        const std::vector<Vertex> corners = Drawn(label);
        const auto [left, right] = std::ranges::minmax_element(
            corners, [](const Vertex& a, const Vertex& b) { return a.position.x < b.position.x; });
        return right->position.x - left->position.x;
    }

    // A picture's quad is told from a letter's by the low byte of `edge`, which is 0 for pictures.
    // Corners 0 and 2 of a quad lie opposite each other and give its box.
    static std::vector<Box> Pictures(Label& label) {
        std::vector<Box> places;
        const std::vector<Vertex> corners = Drawn(label);
        for (size_t i = 0; i < corners.size(); i += 4) {
            if (corners[i].edge % 256 == 0) places.push_back({corners[i].position, corners[i + 2].position});
        }
        return places;
    }

    // T must be exactly the field's type, as the pointer is cast without a check: `30.0f` for a
    // float, not `30`. The write itself tells the label nothing, so the font size is set to its
    // own value to have the text laid out again.
    template <class T>
    static void Set(Label& label, const char* field, T value) {
        *static_cast<T*>(RecordOf<Label>().Find(field)->In(static_cast<void*>(&label))) = value;
        label.SetFontSize(label.FontSize());
    }

    static inline PictureAssets assets;
    TextRenderer text{assets};
    Clock clock;
    Scene scene{Engine{.clock = &clock, .assets = &assets, .text = &text}};
};

// Sizes are asked for right after the text is set, with no frame or drawing in between.
TEST_F(LabelTest, MeasuresWithinTheCall) {
    const Vec2 word = Make("word").PreferredSize();
    EXPECT_GT(word.x, 60);
    EXPECT_NEAR(word.y, 50, 5);
    EXPECT_EQ(Make("").PreferredSize().x, 0);
    EXPECT_NEAR(Make("wordword").PreferredSize().x, 2 * word.x, 3);
    EXPECT_NEAR(Make("word\nword").PreferredSize().y, 2 * word.y, 0.1);
    EXPECT_NEAR(Make("<size=50%>word</size>").PreferredSize().x, word.x / 2, 0.1);
    Label& foreign = Make("<size=50%>a</size>");
    foreign.SetMarkup(false);
    // With markup off, the tags count as 18 visible characters instead of one small letter.
    EXPECT_GT(foreign.PreferredSize().x, word.x * 2);
}

// The text is over 400 wide in a room of 250. Without wrapping, `SizeWithin` ignores the width it
// is given; with it, the preferred width stays that of the unbroken line while the height is that
// of three lines.
TEST_F(LabelTest, WrapsAtBlanksAndShrinksToItsRoom) {
    Label& label = Make("one two three four five six", {250, 300});
    const Vec2 line = label.PreferredSize();
    EXPECT_GT(line.x, 400);
    EXPECT_EQ(label.SizeWithin(250), line);
    Set(label, "_wraps", true);
    EXPECT_EQ(label.PreferredSize().x, line.x);
    EXPECT_NEAR(label.PreferredSize().y, 3 * line.y, 1);
    EXPECT_LE(label.SizeWithin(250).x, 250);
    EXPECT_EQ(label.SizeWithin(line.x).y, line.y);
    Set(label, "_wraps", false);
    EXPECT_GT(DrawnWidth(label), 400);
    // Now the size may fall from 40 towards 10, but no further than needed: the line still fills
    // nearly all of the 250.
    label.SetAutoSize(10, 40);
    EXPECT_LE(DrawnWidth(label), 260);
    EXPECT_GT(DrawnWidth(label), 240);
}

// Three words fit into a line, so filling lines in turn gives 3 + 1. Centred text is balanced to 2
// + 2, so its widest line is two words; left-aligned text keeps the 3 + 1.
TEST_F(LabelTest, CentredLinesAreAboutEquallyLong) {
    const float three = Make("word word word").PreferredSize().x, two = Make("word word").PreferredSize().x;
    Label& label = Make("word word word word", {three + 1, 300});
    Set(label, "_wraps", true);
    EXPECT_NEAR(DrawnWidth(label), two, 15) << "no word stands alone";
    Set(label, "_align", TextAlign::Left);
    EXPECT_NEAR(DrawnWidth(label), three, 15);
}

// The rectangle follows the preferred size and the font size follows the rectangle. If the
// preferred size were taken from the shrunken font, a label once narrow could never grow again.
TEST_F(LabelTest, GrowsAgainInARectangleOfItsPreferredSize) {
    Label& label = Make("a");
    label.SetAutoSize(10, 40);
    const auto fit = [&] {
        label.Object().Rect()->SetSizeDelta(label.PreferredSize());
        return DrawnWidth(label);
    };
    const float narrow = fit();
    label.SetText("aaaaaaaaaa");
    EXPECT_GT(fit(), 5 * narrow);
}

TEST_F(LabelTest, PicturesStandInTheLineLikeLetters) {
    Label& label = Make("word<sprite=koi>word<size=50%><sprite=koi></size>");
    const float word = Make("word").PreferredSize().x, line = label.PreferredSize().y;
    EXPECT_EQ(line, Make("word").PreferredSize().y);
    const std::vector<Box> koi = Pictures(label);
    ASSERT_EQ(koi.size(), 2u);
    // Two words of four letters and two pictures.
    EXPECT_EQ(Quads(label), 10);
    const Vec2 size = koi[0].Size();
    EXPECT_NEAR(size.x, 2 * size.y, 0.1);
    EXPECT_GT(size.y, line / 2);
    EXPECT_LT(size.y, line);
    EXPECT_NEAR(koi[0].Center().y, 0, 0.1) << "the line lies in the middle";
    // The second picture stands in half size, so the two count as 1.5 widths of the first.
    EXPECT_NEAR(label.PreferredSize().x, 2 * word + 1.5f * size.x, 3);
    EXPECT_NEAR(koi[1].min.x - koi[0].max.x, word, 3);
    EXPECT_NEAR(koi[1].Size().y, size.y / 2, 0.1);

    EXPECT_GT(Quads(Make("<sprite=carp>")), 10) << "an unknown one stays text";
    // The room holds two pictures and a bit, so the third one and `<b>` go to a second line. Six
    // quads are three pictures and three characters; the blank draws nothing.
    Label& written = Make("\U0001F41F\U0001F41F\U0001F41F <b>", {2.2f * size.x, 300});
    written.SetMarkup(false);
    written.SetSprites(std::make_shared<SpriteSet>(SpriteSet{{"\U0001F41F", "koi"}, {"!", "carp"}}));
    Set(written, "_wraps", true);
    EXPECT_EQ(Pictures(written).size(), 3u);
    EXPECT_EQ(Quads(written), 6);
    EXPECT_NEAR(written.PreferredSize().y, 2 * line, 0.1) << "a line may end before a picture";
}

// Uncut, the long word runs out of its room of 150. Cutting it adds no hyphen: 1 + 20 + 1 letters
// make 22 quads, and blanks make none.
TEST_F(LabelTest, CutsWordsThatAreTooLongForALine) {
    Label& label = Make("a wordwordwordwordword b", {150, 300});
    Set(label, "_wraps", true);
    EXPECT_GT(DrawnWidth(label), 300);
    Set(label, "_cutsWords", true);
    EXPECT_LE(DrawnWidth(label), 155);
    EXPECT_EQ(Quads(label), 22);
}

TEST_F(LabelTest, LettersThatAFontLacksComeFromAnother) {
    const LogRecorder log;
    Font& font = *text.GetFont("Quicksand");
    std::vector<ShapedGlyph> glyphs;
    font.Shape("a\u0431\u3042\u0639b", glyphs);  // the last but one is in neither
    ASSERT_EQ(glyphs.size(), 5u);
    std::vector<uint32_t> places;
    // Enough to make a picture for each of the five glyphs at once.
    int share = 5;
    for (const ShapedGlyph& glyph : glyphs) {
        places.push_back(glyph.byte);
        EXPECT_NE(font.Picture(glyph.index, share), nullptr);
        EXPECT_EQ(glyph.index == 0, glyph.byte == 6);
    }
    // Byte offsets, not character counts: the characters take 1, 2, 3, 2 and 1 bytes. The one at
    // byte 6 gets glyph 0, which still has a picture.
    EXPECT_EQ(places, (std::vector<uint32_t>{0, 1, 3, 6, 8}));
    EXPECT_EQ(log.Count(LogType::Warning, "no glyph"), 1);
}

// Unwrapped, the text has four lines of about 50 each, the empty ones included, and a room of 110.
// The label therefore has to shift its text to keep the caret within ±60 and ±55.
TEST_F(LabelTest, ThePlaceOfTheNextLetterIsAlwaysInSight) {
    const std::string text = "a wordwordwordword\n\nb\U0001F41F\U0001F41F word\n";
    for (const bool wraps : {false, true}) {
        Label& label = Make(text, {120, 110});
        label.SetMarkup(false);
        label.SetSprites(std::make_shared<SpriteSet>(SpriteSet{{"\U0001F41F", "koi"}}));
        Set(label, "_wraps", wraps);
        Set(label, "_cutsWords", true);
        Set(label, "_align", TextAlign::Left);
        const auto caretAt = [&](size_t byte) {
            label.SetWriting({.caret = byte, .hasCaret = true});
            // The caret is drawn before the pictures of the text, so it comes first.
            return Pictures(label).front();
        };
        // Goes through every byte, also those inside the four-byte fish, and ends behind the last
        // one.
        for (size_t byte = 0; byte <= text.size(); ++byte) {
            SCOPED_TRACE(byte);
            const Box caret = caretAt(byte);
            EXPECT_GE(caret.min.x, -60.1f);
            EXPECT_GE(caret.min.y, -55.1f);
            EXPECT_LE(caret.max.x, 60.1f);
            EXPECT_LE(caret.max.y, 55.1f);
        }
        for (const size_t fish : {1, 2}) {
            // The fish are four bytes apart. With the caret at index 0, fish 1 and 2 are at their
            // own numbers, and the caret shares the left edge of the one it stands before.
            caretAt(text.find("\U0001F41F") + 4 * (fish - 1));
            const std::vector<Box> pictures = Pictures(label);
            EXPECT_NEAR(pictures.front().min.x, pictures.at(fish).min.x, 0.1f);
        }
        EXPECT_GT(caretAt(text.size() - 1).min.x, caretAt(text.size()).min.x) << "a new line has begun";

        label.SetWriting({.hasSelection = true});
        const float height = Make("a").PreferredSize().y;
        EXPECT_NEAR(Pictures(label).front().Size().y, height, 0.1f);
    }
}

// However wide an outline is asked for, the low byte of `edge` stays at 20 or more, clear of the 0
// that marks pictures.
TEST_F(LabelTest, OutlinesStayWithinTheField) {
    Label& label = Make("word");
    Set(label, "_outlineColor", Color{0, 0, 0, 1});
    Set(label, "_outlineWidth", 30.0f);
    for (const Vertex& corner : Drawn(label)) EXPECT_GE(corner.edge & 0xff, 20u);
}

TEST_F(LabelTest, UnusualCharactersComeAFewAFrame) {
    // Four characters, as the two bytes after B are one letter and the last byte is a broken one.
    // The share of two isn't enough for the first drawing, so one quad is missing until the next
    // frame.
    Label& label = Make("AB\xC3\x84\xff");
    EXPECT_EQ(Quads(label), 3);
    text.StartFrame();
    EXPECT_EQ(Quads(label), 4);
    // With nothing left to spend, only a glyph that was baked in can appear; a single quad shows
    // that it is the ligature.
    text.Share() = 0;
    EXPECT_EQ(Quads(Make("fi")), 1) << "our own texts' ligatures are prepared";

    const LogRecorder log;
    EXPECT_EQ(Quads(Make("\u0639\u0639")), 2);
    EXPECT_EQ(log.Count(LogType::Warning, "U+0639"), 1);
    EXPECT_NE(text.GetFont("Nowhere"), nullptr);
    EXPECT_EQ(log.Count(LogType::Error, "Nowhere"), 1);
    EXPECT_FALSE(BakeFont("no font", "abc", nullptr));
}

TEST(NumberFormatTest, Tables) {
    // 2.5 is an exact tie and goes to the even neighbour.
    EXPECT_EQ(FixedDecimals(2.5, 0), "2");
    EXPECT_EQ(FixedDecimals(3.1, 2), "3.10");
    // 101 digits, the point and one decimal.
    EXPECT_EQ(FixedDecimals(1e100, 1).size(), 103u);
    // Inserted text isn't searched again, so the `{1}` put in for `{0}` stays. A place without a
    // value, one without a number and a lone brace stay as well.
    EXPECT_EQ(FillPlaces("{0} of {1}, {2} {x} {", {"{1}", "7"}), "{1} of 7, {2} {x} {");
}

}  // namespace
}  // namespace vantrel

/*
 * Builds views from texts held in memory and checks the resulting trees, the complaints in the log
 * and what has woken. The small components below stand for a game's classes: one records its text
 * at waking, one has the fields that samples go to, and one has links that can be left unset. The
 * fixture registers them and supplies the view "Frame", which several numbers in the first test
 * come from. Tests put more files into `assets.data` before they create a view.
 */
#include "engine/views/view_files.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/scene/named_calls.h"
#include "engine/scene/scene.h"
#include "engine/views/component_registry.h"
#include "test_support/log_recorder.h"
#include "test_support/text_assets.h"

namespace vantrel {
namespace {

class Words : public Component {
public:
    // Keeps the text as it was at waking. If fields were filled too late, `seen` would be "none".
    void OnCreate() override {
        seen = text;
        ++woken;
    }
    // Counts over all tests in the process, so a test compares it with the value it read before.
    static inline int woken = 0;
    std::string text = "none", seen;
    int size = 1;

private:
    BOOST_DESCRIBE_CLASS(Words, (Component), (text, size), (), ())
};

// The field names matter: `ViewFiles::ShowValue` looks for `_text` and `_fillAmount` by name.
class Gauge : public Component {
public:
    std::string _text;
    float _fillAmount = 0;

private:
    BOOST_DESCRIBE_CLASS(Gauge, (Component), (_text, _fillAmount), (), ())
};

// Has links to a component and to an object, calls with a target, and a list with a least length.
class Panel : public Component {
public:
    Ref<Words> _title, _missing;
    Ref<SceneObject> _extra;
    std::vector<NamedListener> _onOpen;
    std::vector<int> _steps{1, 2};

public:
    // `_extra` may stay empty without being reported. The default of `_steps` has two entries and
    // so just meets its minimum.
    static constexpr FieldNote fieldNotes[] = {{"_extra", MayBeUnset}, {.field = "_steps", .least = 2}};

private:
    BOOST_DESCRIBE_CLASS(Panel, (Component), (_title, _missing, _extra, _onOpen, _steps), (), ())
};

// Registered only by the validation test, which needs a class ending in "View" that no file uses.
class ShopView : public Component {
    BOOST_DESCRIBE_CLASS(ShopView, (Component), (), (), ())
};

class ViewFilesTest : public testing::Test {
protected:
    ViewFilesTest() {
        classes.Add([](auto& list) {
            list.insert(list.end(), {&ClassOf<Words>(), &ClassOf<Panel>(), &ClassOf<Gauge>()});
        });
        assets.data["look/colours"] = R"({"ink":"#5B3A26"})";
        // "$big" has no default, so where nobody gives it the field is left out and `size` keeps
        // its 1.
        assets.data["views/Frame"] = R"({"defaults":{"title":"Hello"},"size":[600,400],
            "children":[{"name":"title","at":"top","position":[0,-20],"size":[300,80],"Words":{"text":"$title","size":"$big"}},
                        {"name":"body","at":"fill","margin":[10,20,30,40],"slot":"body"}]})";
    }

    // The order counts: `views` and `scene` are given the members above them, and are destroyed
    // before them.
    Clock clock;
    TextAssets assets;
    ComponentRegistry classes;
    ViewFiles views{assets, classes};
    Scene scene{Engine{.clock = &clock, .assets = &assets}};
};

TEST_F(ViewFilesTest, FilesTakeOverOthers) {
    assets.data["views/Popup"] =
        R"({"use":"Frame","title":"Won","body":[{"name":"coins","Words":{"text":"5"}}],
        "Panel":{"_title":"title","_extra":"body/coins","_onOpen":[{"target":"body/coins","method":"Count"}]},
        "set":{"title":{"Words":{"size":7}}}})";
    const LogRecorder log;
    SceneObject* popup = views.Create(scene, "Popup", nullptr);
    ASSERT_NE(popup, nullptr);
    // Not a single line may be logged, not even a warning.
    for (const auto& line : log.lines) ADD_FAILURE() << line.message;
    const Panel& panel = *popup->Get<Panel>();
    ASSERT_TRUE(panel._title);
    EXPECT_EQ(panel._title->seen, "Won");  // the fields were there before it woke
    // "set" is applied after the title's own fields.
    EXPECT_EQ(panel._title->size, 7);
    EXPECT_EQ(panel._extra.Get(), popup->Find("body/coins"));
    EXPECT_EQ(panel._onOpen[0].target.Get(), popup->Find("body/coins"));
    EXPECT_EQ(popup->Name(), "Popup");
    // The frame is 400 high, so its top is at 200; 20 down, and half the title's height of 80,
    // gives 140.
    EXPECT_EQ(popup->Find("title")->LocalPosition().XY(), (Vec2{0, 140}));
    // The margins take 10 + 30 from 600 and 20 + 40 from 400.
    EXPECT_EQ(popup->Find("body")->Rect()->Size(), (Vec2{560, 340}));
    EXPECT_EQ(ViewFiles::FindUnset(*popup), std::vector<std::string>{"Popup: Panel._missing is unset"});
    EXPECT_EQ(views.FindObstacles(scene, "Popup"),
              std::vector<std::string>{"Popup: Panel._missing is unset"});
    EXPECT_TRUE(views.FindObstacles(scene, "Frame").empty());
    // Built by itself, the file falls back on its default title.
    EXPECT_EQ(views.Create(scene, "Frame", nullptr)->Find("title")->Get<Words>()->text, "Hello");
}

TEST_F(ViewFilesTest, MistakesAreNamedAndTheRestIsBuilt) {
    // Five mistakes: an unknown component, a number where text belongs, an unknown field, a
    // missing file and a link that leads nowhere.
    assets.data["views/Odd"] =
        R"({"children":[{"name":"a","Wrods":{}},{"name":"b","Words":{"text":5,"colour":1,"size":3}},
        {"name":"c","use":"Nothing"},{"name":"d","Panel":{"_title":"b/x"}}]})";
    assets.data["views/Circle"] = R"({"children":[{"use":"Circle"}]})";
    assets.data["views/Broken"] = "{";
    assets.data["views/Panel"] = "{\n\"size\": [1,\n}";
    const LogRecorder log;
    const SceneObject* odd = views.Create(scene, "Odd", nullptr);
    for (const char* text : {"Wrods", "text", "colour", "Nothing", "b/x"})
        EXPECT_EQ(log.Count(LogType::Error, text), 1) << text;
    // The two bad fields before it in the same component do not keep `size` from being read.
    EXPECT_EQ(odd->GetBelow<Words>()->size, 3);
    // A file that uses itself must come to an end and still give an object.
    EXPECT_NE(views.Create(scene, "Circle", nullptr), nullptr);
    // A file that cannot be read gives an object, while the name without a file below gives null.
    EXPECT_NE(views.Create(scene, "Broken", nullptr), nullptr);
    EXPECT_EQ(views.Create(scene, "Missing", nullptr), nullptr);
    // The code that asks for it gets the component that it needs all the same.
    EXPECT_TRUE(views.Create(scene, "Panel", nullptr)->Get<Panel>());
    // The first two lines take 2 and 12 bytes with their line breaks, so the closing brace is byte
    // 15.
    EXPECT_EQ(log.Count(LogType::Error, "the view Panel: broken at byte 15, line 3"), 1);
}

TEST_F(ViewFilesTest, NamesAreFoundWhereverTheyLie) {
    assets.data["views/Price"] = R"({"Panel":{"_title":"text"},"children":[{"name":"text","Words":{}}]})";
    assets.data["views/Shop"] =
        R"({"Panel":{"_title":"buy/text","_missing":"text","_extra":"deep"},"children":[
        {"name":"row","children":[{"name":"buy","use":"Price"},{"name":"box","children":[{"name":"deep"}]}]},
        {"name":"gift","use":"Price"}],"set":{"deep":{"Words":{"size":4}}}})";
    const LogRecorder log;
    SceneObject* shop = views.Create(scene, "Shop", nullptr);
    const Panel& panel = *shop->Get<Panel>();
    // "buy/text" need not start at the root; it is just enough to tell this text from the one in
    // "gift".
    EXPECT_EQ(&panel._title->Object(), shop->Find("row/buy/text"));
    EXPECT_EQ(panel._extra.Get(), shop->Find("row/box/deep"));
    // "deep" had no `Words`, so "set" has added it.
    EXPECT_EQ(panel._extra->Get<Words>()->size, 4);
    // Each piece means its own.
    EXPECT_EQ(&shop->Find("gift")->Get<Panel>()->_title->Object(), shop->Find("gift/text"));
    // The one complaint is about "text", which fits two objects equally well.
    ASSERT_EQ(log.lines.size(), 1u);
    EXPECT_EQ(log.lines[0].message,
              "the view Shop: Shop: Panel._missing: \"text\" is both row/buy/text and gift/text");
}

TEST_F(ViewFilesTest, ColoursHaveNames) {
    // A text that only begins like one stays as it is.
    assets.data["views/Note"] = R"({"defaults":{"colour":"#ink"},"Words":{"text":"$colour"},
        "children":[{"name":"rank","Words":{"text":"#1"}}]})";
    SceneObject* note = views.Create(scene, "Note", nullptr);
    EXPECT_EQ(note->Get<Words>()->text, "#5B3A26");
    EXPECT_EQ(note->Find("rank")->Get<Words>()->text, "#1");
    views.UseColours({R"({"ink":"#000000"})", R"({"go":"#4FB548"})"});
    // The view was built before with the old colour, so this also shows that texts already read
    // take the new one.
    EXPECT_EQ(views.Create(scene, "Note", nullptr)->Get<Words>()->text, "#000000");
    views.UseColours({R"({"ink":"#000000"})", R"({"ink":"#111111"})"});
    // Both entries name "ink", and the later one wins.
    EXPECT_EQ(views.Create(scene, "Note", nullptr)->Get<Words>()->text, "#111111");
}

TEST_F(ViewFilesTest, SamplesFillViewsForThoseWhoWorkOnThem) {
    assets.data["views/Row"] = R"({"Words":{"text":"$label"},
        "children":[{"name":"name","Gauge":{}},{"name":"bar","Gauge":{}},{"name":"gift"}],
        "sample":{"$label":"Row","name":"Somebody","bar":0.5}})";
    assets.data["views/List"] = R"({"children":[{"name":"row","use":"Row"},{"name":"more"}],
        "sample":{"row":[{"name":"Aiko","gift":false},{"name":"Ben"},{}],"more":{"children":[{"use":"Row"}]}}})";
    const LogRecorder log;
    const SceneObject* plain = views.Create(scene, "List", nullptr);
    // Until `ShowSamples` is called, the sample adds no copies and no text.
    EXPECT_EQ(plain->Children().size(), 2u);
    EXPECT_EQ(plain->GetBelow<Gauge>()->_text, "");

    views.ShowSamples();
    EXPECT_EQ(views.Create(scene, "Row", nullptr)->Get<Words>()->text, "Row");
    SceneObject* list = views.Create(scene, "List", nullptr);
    std::vector<std::string> names;
    for (const Gauge* gauge : list->GetAllBelow<Gauge>()) names.push_back(gauge->_text);
    // Each row has two gauges, "name" and "bar", and the bar's text stays empty. The copies come
    // after "more", so its row stands second. The last entry is `{}` and keeps "Somebody" from the
    // sample of "Row" itself.
    EXPECT_EQ(names, (std::vector<std::string>{"Aiko", "", "Somebody", "", "Ben", "", "Somebody", ""}));
    EXPECT_EQ(list->Find("row/bar")->Get<Gauge>()->_fillAmount, 0.5f);
    EXPECT_FALSE(list->Find("row/gift")->IsActiveSelf());
    for (const auto& line : log.lines) ADD_FAILURE() << line.message;
}

TEST_F(ViewFilesTest, AClassWithoutAFileGetsAPlainView) {
    assets.data["views/PlainWords"] = R"({"Words":{"text":"$label"}})";
    views.SetPlainWidget("Words", "PlainWords");
    const SceneObject& plain = views.CreatePlain(scene, ClassOf<Panel>(), nullptr);
    // The field's name arrives as "$label".
    EXPECT_EQ(plain.Get<Panel>()->_title->text, "_title");
    // `_title` and `_missing` both got a child, and `_extra` may be unset.
    EXPECT_TRUE(ViewFiles::FindUnset(plain).empty());
}

TEST_F(ViewFilesTest, NewerViewsThatLackSomethingGiveWayToTheOwnOnes) {
    const LogRecorder log;
    const std::string
        own = R"({"Panel":{"_title":"a","_missing":"a"},"children":[{"name":"a","Words":{"text":"own"}}]})",
        newer = R"({"Panel":{"_title":"a","_missing":"a"},"children":[{"name":"a","Words":{"text":"new"}}]})",
        poor = R"({"Panel":{"_title":"a"}})";
    const auto title = [&](const char* view) {
        return views.Create(scene, view, nullptr)->Get<Panel>()->_title->text;
    };
    // The view is built twice below, once to try it and once for real, and only the second may
    // wake.
    const int woken = Words::woken;
    for (const char* view : {"A", "B"}) views.ReplaceByNewer(view, newer, own);
    EXPECT_EQ(title("A"), "new");
    EXPECT_EQ(Words::woken, woken + 1);
    views.ReplaceByNewer("B", poor, own);
    // A is tried again after the new text for B, and passes since it does not use B. The next line
    // makes B fail, which brings back the own text of A as well, so the order of these three
    // checks matters.
    EXPECT_EQ(title("A"), "new");
    EXPECT_EQ(title("B"), "own");
    EXPECT_EQ(title("A"), "own");

    // Each file uses the next one ten times: that would be more than any machine can hold.
    std::string row;
    for (int i = 0; i < 10; ++i) row += std::string(i ? "," : "") + R"({"use":"NEXT"})";
    // Thirteen files, a to m, would give ten to the thirteenth copies of "n".
    for (char file = 'a'; file < 'n'; ++file) {
        std::string text = R"({"children":[)" + row + "]}";
        for (size_t at = text.find("NEXT"); at != std::string::npos; at = text.find("NEXT"))
            text.replace(at, 4, 1, static_cast<char>(file + 1));
        assets.data[std::string("views/") + file] = text;
    }
    assets.data["views/n"] = "{}";
    EXPECT_NE(views.Create(scene, "a", nullptr), nullptr);
    // One error is already there from the newer views, so a second has to come from this build.
    EXPECT_GT(log.Count(LogType::Error), 1);
}

TEST_F(ViewFilesTest, AllFilesAreValidatedWithoutWakingThem) {
    classes.Add([](auto& list) { list.push_back(&ClassOf<ShopView>()); });
    // "$title" and "$text" are open when the piece is checked by itself, so no fault is expected
    // for it. In "Screen", "b" gives no title and its link is reported; "c" gives one.
    assets.data["views/Piece"] =
        R"({"children":[{"name":"a","Panel":{"_title":"$title","_missing":"."},"Words":{"text":"$text"}}]})";
    assets.data["views/Screen"] =
        R"({"children":[{"name":"b","use":"Piece"},{"name":"c","use":"Piece","title":"."}],
            "Panel":{"_title":"b/a","_missing":"b/a","_steps":[1],"_onOpen":[{"target":"b","method":"Opn"},{"method":"Open"}]}})";
    assets.data["views/Broken"] = "{";
    const LogRecorder log;
    const int woken = Words::woken;
    const ViewReport report = views.ValidateViews(scene);
    EXPECT_EQ(Words::woken, woken);
    // The broken file is told when it is read. For "Screen", the check of links and lists comes
    // before that of the calls, as in `ValidateViews`.
    EXPECT_EQ(report.faults,
              (std::vector<std::string>{
                  "the view Broken: broken at byte 2, line 1", "Screen: Panel._steps needs 2 or more entries",
                  "Screen/b/a: Panel._title is unset", "Screen: Panel._onOpen: b has no method \"Opn\"",
                  "Screen: Panel._onOpen: \"Open\" needs a target"}));
    EXPECT_EQ(report.plain, std::vector<std::string>{"ShopView"});
    // In a trial the complaints go into the report and not to the log.
    EXPECT_EQ(log.Count(LogType::Error), 0);
}

}  // namespace
}  // namespace vantrel

#include <algorithm>

#include "engine/animation/components.h"
#include "engine/animation/tweens.h"
#include "engine/base/random.h"
#include "engine/records/json.h"
#include "engine/render/components.h"
#include "engine/render/draw_groups.h"
#include "engine/text/components.h"
#include "engine/ui/components.h"
#include "engine/ui/ui_fixture.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "framework/ui/base_view.h"
#include "framework/ui/components.h"
#include "framework/ui/horizontal_scroll_snap.h"
#include "framework/ui/scroll_rect_extended.h"
#include "framework/ui/tabs.h"
#include "framework/ui/ui_refresh_view.h"
#include "test_support/text_assets.h"

namespace vantrel {
namespace {

/// A window of 450 onto rows of 90, with 10 between them.
class ListsTest : public UiFixture {
protected:
    ListsTest() : UiFixture(&_tweens) {
        for (const ComponentRegistry::Fill fill : {AddRenderComponents, AddUiComponents, AddTextComponents,
                                                   AddAnimationComponents, AddFrameworkUiComponents}) {
            _classes.Add(fill);
        }
    }
    SceneObject& BuildView(const std::string& text) {
        Value view;
        EXPECT_TRUE(FromJson(text, view)) << text;
        return _views.Build(scene, view, &canvas, "test");
    }
    SceneObject& Build(const std::string& list) {
        return BuildView(R"({"size": [300, 450], "ScrollArea": {"_content": "rows"}, )" + list +
                         R"(, "children": [{"name": "rows", "at": "fill top", "size": [0, 400],
                                     "pivot": [0.5, 1], "children": [
                                       {"name": "row", "at": "fill top", "size": [0, 90], "BaseView": {}},
                                       {"name": "sign", "at": "top", "position": [0, 80], "size": [80, 80]}]}]})");
    }
    static SceneObject& Rows(SceneObject& list) { return *list.Find("rows"); }

private:
    void MoveOn() override { _tweens.Update(); }

    Random _random;
    Tweens _tweens{clock, _random};
    TextAssets _assets;
    ComponentRegistry _classes;
    ViewFiles _views{_assets, _classes};
};

TEST_F(ListsTest, OnlyWhatIsInSightExists) {
    SceneObject& object = Build(R"("PooledScrollRect": {"Template": "row", "_spacing": [0, 10]})");
    auto& list = *object.Get<PooledScrollRect>();
    auto& scroll = *object.Get<ScrollArea>();
    int fills = 0;
    PooledScrollRectController<int, BaseView> rows(list, [&](BaseView& row, int item, int) {
        ++fills;
        row.Object().SetName(std::to_string(item));
    });
    const auto shown = [&] {
        std::string names;
        for (const SceneObject* row : list.ActiveElements()) names += row->Name() + " ";
        return names;
    };
    std::vector<int> items;
    for (int i = 0; i < 100; ++i) items.push_back(i);
    rows.Initialize(items);
    Frames();
    EXPECT_EQ(shown(), "0 1 2 3 4 5 ");
    EXPECT_EQ(Rows(object).Rect()->Size().y, 9990);
    EXPECT_EQ(list.GetScrollRectNormalizedPosition(), 0);

    fills = 0;
    scroll.SetNormalizedPosition({0, 1 - 250 / (9990 - 450.0f)});
    Frames();
    EXPECT_EQ(shown(), "2 3 4 5 6 7 ");
    EXPECT_EQ(fills, 2) << "those that stay in sight are left alone";
    const SceneObject* first = list.ActiveElements().front();
    EXPECT_NEAR(first->WorldPosition().y, (225 + 250 - 200 - 45) * Canvas::WorldPerUnit, 0.01);

    rows.RemoveAt(0);
    EXPECT_EQ(shown(), "3 4 5 6 7 8 ");
    scroll.SetNormalizedPosition({0, 0});
    Frames();
    EXPECT_EQ(shown(), "94 95 96 97 98 99 ");
    EXPECT_EQ(list.GetScrollRectNormalizedPosition(), 1);
    rows.Initialize({7, 8});
    Frames();
    EXPECT_EQ(shown(), "7 8 ");
    rows.Clear();
    EXPECT_EQ(shown(), "");
}

TEST_F(ListsTest, AGridMovesByWholeLinesAndFillsTheWidth) {
    SceneObject& object =
        Build(R"("PooledScrollRect": {"Template": "row", "_spacing": [0, 10], "_columns": 3})");
    auto& list = *object.Get<PooledScrollRect>();
    int last = -1;
    list.SetFill([&](SceneObject&, int item) { last = std::max(last, item); });
    list.Refresh(10);
    EXPECT_EQ(Rows(object).Rect()->Size().y, 390);  // four lines
    EXPECT_EQ(list.ActiveElements().size(), 10u);
    EXPECT_EQ(list.ActiveElements()[0]->Rect()->Size().x, 100);
    list.Refresh(100);
    EXPECT_EQ(list.ActiveElements().size(), 18u);
    EXPECT_EQ(last, 17);
    Frames();
    object.Get<ScrollArea>()->SetNormalizedPosition({0, 0});
    Frames();
    EXPECT_EQ(list.ActiveElements().size(), 16u) << "the last line has one only";
    EXPECT_EQ(last, 99);

    list.Refresh(103);
    for (const float height : {550.0f, 450.0f}) {  // a line more, whose gaps never had an element
        object.Get<ScrollArea>()->SetNormalizedPosition({0, 0});
        object.Rect()->SetSize({300, height});
        Frames();
    }
    EXPECT_EQ(list.ActiveElements().size(), 16u);
}

TEST_F(ListsTest, NeighboursComeAndGoSoftlyAndTakeTouchesOnlyThen) {
    SceneObject& object = BuildView(R"({"size": [600, 200],
        "HorizontalScrollSnap": {"_content": "pages", "_horizontal": true, "_vertical": false}, "children": [
          {"name": "pages", "at": "fill", "children": [{"CanvasGroup": {}}, {"CanvasGroup": {}}, {}]}]})");
    auto& pages = *object.Get<HorizontalScrollSnap>();
    const auto page = [&](size_t i) -> const CanvasGroup& {
        return *pages.Content()->Children()[i]->Get<CanvasGroup>();
    };
    Frames();
    EXPECT_EQ(page(0).Alpha(), 1);
    EXPECT_EQ(page(1).Alpha(), 0);
    EXPECT_FALSE(page(1).BlocksTouches());
    pages.Hold();
    pages.SetNormalizedPosition({0.125f, 0});  // a quarter of a page
    Frames();
    EXPECT_EQ(page(0).Alpha(), 1);
    EXPECT_NEAR(page(1).Alpha(), 0.5f, 0.01f);
    EXPECT_TRUE(page(1).BlocksTouches());
}

/// Five pages of 600, of which the third one is shown.
class PagesTest : public ListsTest {
protected:
    void Drag(float from, float to, int frames) {
        for (int i = 1; i <= frames; ++i) {
            Move({from + (to - from) * static_cast<float>(i) / static_cast<float>(frames), 0});
            Frames();
        }
    }

    SceneObject& object = BuildView(R"({"size": [600, 200], "HorizontalScrollSnap": {
        "_content": "pages", "_horizontal": true, "_vertical": false, "_movement": "Clamped", "_inertia": false,
        "_startingScreen": 2}, "children": [{"name": "pages", "at": "fill", "children": [{}, {}, {}, {}, {}]}]})");
    HorizontalScrollSnap& pages = *object.Get<HorizontalScrollSnap>();
};

TEST_F(PagesTest, ASwipeLeadsToThePageThatItPointsAt) {
    int lit = 2;
    const Subscription kept = pages.OnFakeSelectionPageChanged.Add([&](int page) { lit = page; });
    const struct {
        float slowlyTo, quicklyTo;
        int litBetween, page;
    } swipes[] = {{-200, -200, 2, 2}, {-400, -400, 3, 3}, {-20, -140, 2, 3}, {20, 140, 2, 1},
                  {-500, -350, 3, 2}, {500, 350, 1, 2},   {-450, -590, 3, 3}};
    for (const auto& [slowlyTo, quicklyTo, litBetween, page] : swipes) {
        Down({0, 0});
        Drag(0, slowlyTo, 60);
        EXPECT_EQ(lit, litBetween) << slowlyTo;
        if (quicklyTo != slowlyTo) Drag(slowlyTo, quicklyTo, 3);
        Up({quicklyTo, 0});
        EXPECT_EQ(pages.CurrentPage(), page) << slowlyTo << " " << quicklyTo;
        pages.ChangePage(2);
        lit = 2;
        Frames(60);
    }
}

TEST_F(PagesTest, AHoldEndsWhenThePagesAreSwitchedOff) {
    int rests = 0;
    const Subscription kept = pages.OnSelectionChangeEnd.Add([&](int) { ++rests; });
    pages.Hold();
    pages.SetNormalizedPosition({0.6f, 0});
    Frames();
    object.SetActive(false);
    Frames();
    object.SetActive(true);
    Frames(60);
    EXPECT_EQ(pages.NormalizedPosition().x, 0.5f);
    EXPECT_EQ(rests, 1);
}

/// A window of 600 onto items of 200, with 25 between them.
class SnappingTest : public ListsTest {
protected:
    void Show(int count, const std::string& more = "") {
        row = &BuildView(R"({"size": [600, 200],
            "ScrollArea": {"_content": "items", "_horizontal": true, "_vertical": false, "_movement": ")" +
                         std::string(more.empty() ? "Clamped" : "Free") + R"("},
            "PooledScrollRect": {"Template": "item", "_spacing": [25, 0])" +
                         more + R"(},
            "ScrollRectExtended": {"_buttonBack": "back", "_buttonNext": "next"}, "children": [
              {"name": "items", "at": "left", "pivot": [0, 0.5], "size": [600, 200], "children": [
                {"name": "item", "at": "left", "size": [200, 200], "TouchArea": {}, "Button": {}}]},
              {"name": "back", "at": "left", "size": [20, 20], "TouchArea": {}, "Button": {}},
              {"name": "next", "at": "right", "size": [20, 20], "TouchArea": {}, "Button": {}}]})");
        list = row->Get<PooledScrollRect>();
        list->SetFill([](SceneObject& item, int index) { item.SetName(std::to_string(index)); });
        list->Refresh(count);
        Frames();
    }
    std::string Items() const {
        std::string names;
        for (const SceneObject* item : list->ActiveElements()) names += item->Name() + " ";
        return names;
    }
    void Press(const std::string& button) {
        row->Find(button)->Get<Button>()->Click();
        Frames(30);
    }
    void Swipe(float way, int frames) {
        Down({0, 0});
        for (int i = 1; i <= frames; ++i) {
            Move({way * static_cast<float>(i) / static_cast<float>(frames), 0});
            Frames();
        }
        Up({way, 0});
        Frames(200);
    }

    SceneObject* row = nullptr;
    PooledScrollRect* list = nullptr;
};

TEST_F(SnappingTest, WholeItemsRestInSight) {
    Show(5);
    const auto shows = [this](const char* button) { return row->Find(button)->IsActive(); };
    EXPECT_EQ(list->ContentSize(), 1100);
    EXPECT_FALSE(shows("back"));
    Press("next");
    EXPECT_NEAR(list->Scrolled(), 275, 0.1);
    EXPECT_TRUE(shows("back") && shows("next"));
    Press("back");
    EXPECT_NEAR(list->Scrolled(), 0, 0.1);
    row->Get<ScrollRectExtended>()->SetToCenter(2);
    EXPECT_NEAR(list->Scrolled(), 250, 0.1);
    row->Get<ScrollRectExtended>()->TweenToCenter(4);
    Frames(30);
    EXPECT_NEAR(list->Scrolled(), 500, 0.1) << "no further than the end";
    EXPECT_FALSE(shows("next"));

    row->Get<ScrollRectExtended>()->SetToCenter(0);
    Swipe(-200, 8);
    const float rest = list->Scrolled();
    EXPECT_TRUE(std::abs(rest - 275) < 0.1f || std::abs(rest - 500) < 0.1f) << rest;

    std::vector<int> clicked;
    const Subscription kept = list->OnClick.Add([&](int item) { clicked.push_back(item); });
    list->ElementOf(3)->Get<Button>()->Click();
    EXPECT_EQ(clicked, std::vector<int>{3});
}

TEST_F(SnappingTest, WholeItemsBeginAtTheWindowsStart) {
    Show(5);
    auto& snapping = *row->Get<ScrollRectExtended>();
    *static_cast<bool*>(
        RecordOf<ScrollRectExtended>().Find("_snapToFullItemSize")->In(static_cast<void*>(&snapping))) = true;
    int shown = 0;
    const Subscription kept = snapping.OnScrollButtonShown.Add([&] { ++shown; });
    for (const float scrolled : {225, 450, 500, 500}) {
        Press("next");
        EXPECT_NEAR(list->Scrolled(), scrolled, 0.1);
    }
    EXPECT_EQ(shown, 1) << "the way back";
    Press("back");
    EXPECT_NEAR(list->Scrolled(), 225, 0.1);
    EXPECT_EQ(shown, 2);
}

TEST_F(SnappingTest, AShortFlickTurnsToTheNextItem) {
    Show(5);
    auto& snapping = *row->Get<ScrollRectExtended>();
    *static_cast<float*>(
        RecordOf<ScrollRectExtended>().Find("_flickVelocity")->In(static_cast<void*>(&snapping))) = 300;
    Swipe(-80, 3);
    EXPECT_NEAR(list->Scrolled(), 225, 0.1);
    Swipe(80, 3);
    EXPECT_NEAR(list->Scrolled(), 0, 0.1);
}

TEST_F(SnappingTest, AnEndlessRowGoesRoundAndRound) {
    Show(3, R"(, "_isInfinite": true)");
    EXPECT_EQ(Items(), "0 1 2 0 ");
    EXPECT_TRUE(row->Find("back")->IsActive());
    Press("back");
    EXPECT_EQ(Items(), "2 0 1 2 ");
    for (int i = 0; i < 4; ++i) Press("next");
    EXPECT_NEAR(list->Scrolled(), 275 - 225 + 3 * 225, 0.5);
    EXPECT_EQ(Items(), "0 1 2 0 ");
}

TEST_F(ListsTest, OneTabIsShownAndItsButtonTellsWhich) {
    const auto build = [this](int first) {
        std::string tabs, buttons;
        for (const std::string name : {"a", "b", "c"}) {
            tabs += R"({"name": "tab )" + name + R"(", "BaseTabContentView": {)" +
                    (name == "b" ? "" : R"("_button": ")" + name + "\"") + "}},";
            buttons += R"({"name": ")" + name + R"(", "size": [9, 9], "TouchArea": {}, "Button": {},
                "StateTabButtonView": {"_tabOn": "on"}, "children": [{"name": "on"}]},)";
        }
        buttons.pop_back();
        return &BuildView(R"({"size": [9, 9], "BaseTabHolderView": {"InitialTabIndex": )" +
                          std::to_string(first) + R"(}, "children": [)" + tabs + buttons + "]}");
    };
    SceneObject* view = nullptr;
    const auto shown = [&] {
        std::string names;
        for (const char* name : {"tab a", "tab b", "tab c", "a/on", "c/on"}) {
            if (view->Find(name)->IsActive()) names += std::string(name) + ", ";
        }
        return names;
    };
    view = build(5);
    auto& holder = *view->Get<BaseTabHolderView>();
    EXPECT_EQ(shown(), "tab a, a/on, ");
    holder.PrevPage();
    EXPECT_EQ(shown(), "tab c, c/on, ");
    holder.NextPage();
    holder.Select(1);
    EXPECT_EQ(shown(), "tab b, ");
    view->Find("c")->Get<Button>()->Click();
    EXPECT_EQ(shown(), "tab c, c/on, ");
    EXPECT_EQ(holder.CurrentTabIndex(), 2);
}

TEST_F(ListsTest, PullingAListFarEnoughRefreshesItOnce) {
    SceneObject& object = Build(R"("UIRefreshView": {"_loadingRect": "sign"})");
    auto& refresh = *object.Get<UIRefreshView>();
    int calls = 0;
    const Subscription kept = refresh.OnRefresh.Add([&] { ++calls; });
    Rows(object).Rect()->SetSize({300, 900});
    object.Get<ScrollArea>()->SetNormalizedPosition({0, 1});
    const auto& sign = *Rows(object).Find("sign");
    const float rest = Rows(object).LocalPosition().y;
    const auto pull = [&](float way) {
        Down({0, 200});
        for (int i = 1; i <= 10; ++i) {
            Move({0, 200 - way * static_cast<float>(i) / 10});
            Frames();
        }
    };
    pull(150);  // it follows the finger less and less
    EXPECT_FALSE(sign.IsActive());
    Up({0, 50});
    Frames(60);
    EXPECT_EQ(calls, 0);

    pull(640);
    EXPECT_TRUE(sign.IsActive());
    EXPECT_EQ(calls, 0);
    Up({0, -440});
    Frames(200);
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(sign.IsActive());
    EXPECT_NEAR(Rows(object).LocalPosition().y, rest - 80, 1) << "the sign stays in sight";
    refresh.EndRefreshing();
    Frames(100);
    EXPECT_FALSE(sign.IsActive());
    EXPECT_NEAR(Rows(object).LocalPosition().y, rest, 1);
    EXPECT_EQ(calls, 1);
}

}  // namespace
}  // namespace vantrel

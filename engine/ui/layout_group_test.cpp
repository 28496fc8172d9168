/*
 * Checks where a layout group puts its children and what makes it place them again. A test sets up
 * a group on the canvas, runs frames so that the layout takes place, and reads the result through
 * PlaceOf. The first test works through a table of settings; the later ones deal with shrinking,
 * with changes among the children, and with groups inside groups, where the order of layout
 * matters.
 */
#include "engine/ui/layout_group.h"

#include "engine/ui/layout_element.h"
#include "engine/ui/ui_fixture.h"

namespace vantrel {
namespace {

using Arrange = std::function<void(LayoutGroup&)>;

/// Left, bottom, width and height of a child, from the group's lower left corner.
struct Place {
    float left, bottom, width, height;
    bool operator==(const Place&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Place& p) {
        return out << p.left << " " << p.bottom << " " << p.width << " " << p.height;
    }
};

class LayoutGroupTest : public UiFixture {
protected:
    // The local position is that of the pivot, so the scaled box minimum leads from there to the
    // lower left corner, and taking off the parent's minimum counts from the parent's corner. With
    // a minimum of (-300, -200), a corner at (-220, -25) reads as (80, 175).
    static Place PlaceOf(const SceneObject& child) {
        const Vec2 corner = child.LocalPosition().XY() + child.Rect()->LocalBox().min * child.LocalScale() -
                            child.Parent()->Rect()->LocalBox().min;
        const Vec2 size = child.Rect()->Size() * child.LocalScale();
        return {corner.x, corner.y, size.x, size.y};
    }
};

TEST_F(LayoutGroupTest, PlacesChildrenByItsSettings) {
    // A group of 600 x 400 with children of 100 x 50, 200 x 50 and 100 x 100.
    struct Case {
        const char* what;
        Arrange arrange;
        std::vector<Place> places;
    };
    const std::vector<Case> cases{
        {"a row in the middle",
         [](LayoutGroup& g) {
             // Widths and gaps take 100 + 200 + 100 + 2 * 20 = 440, so the row starts at (600 -
             // 440) / 2 = 80. Heights are centred one by one.
             g.SetSpacing({20, 0});
         },
         {{80, 175, 100, 50}, {200, 175, 200, 50}, {420, 150, 100, 100}}},
        {"a row in the upper left corner, with padding",
         [](LayoutGroup& g) {
             g.SetAlignment({0, 1}), g.SetPadding({10, 20}, {30, 40});
         },
         {{10, 310, 100, 50}, {110, 310, 200, 50}, {310, 260, 100, 100}}},
        {"a column runs down",
         [](LayoutGroup& g) {
             g.SetKind(LayoutKind::Column), g.SetSpacing({0, 10}), g.SetAlignment({0, 1});
         },
         {{0, 350, 100, 50}, {0, 290, 200, 50}, {0, 180, 100, 100}}},
        {"a column at the bottom",
         [](LayoutGroup& g) {
             // The column is 200 high and stands on the bottom, with the first child still
             // uppermost, at 200 - 50 = 150.
             g.SetKind(LayoutKind::Column), g.SetAlignment({1, 0});
         },
         {{500, 150, 100, 50}, {400, 100, 200, 50}, {500, 0, 100, 100}}},
        {"room shared, sizes kept",
         [](LayoutGroup& g) {
             // The 200 units left over give 66.667 to each child's slot but not to its size, so
             // the second slot starts at 100 + 66.667.
             g.SetExpand(true, false), g.SetAlignment({0, 0});
         },
         {{0, 0, 100, 50}, {166.667f, 0, 200, 50}, {433.333f, 0, 100, 100}}},
        {"room shared by growing",
         [](LayoutGroup& g) { g.SetExpand(true, true), g.SetChildControlsSize(true, true); },
         {{0, 0, 166.667f, 400}, {166.667f, 0, 266.667f, 400}, {433.333f, 0, 166.667f, 400}}},
        {"a grid of two columns",
         [](LayoutGroup& g) {
             g.SetKind(LayoutKind::Grid), g.SetConstraint({2, 0}), g.SetCellSize({100, 80}),
                 g.SetSpacing({10, 20}), g.SetAlignment({0, 1});
         },
         {{0, 320, 100, 80}, {110, 320, 100, 80}, {0, 220, 100, 80}}},
        {"a grid of as many as fit, its last row in the middle",
         [](LayoutGroup& g) {
             // A width of 600 holds two columns of 250, with 50 free on either side. The third
             // cell is centred by itself, at (600 - 250) / 2 = 175.
             g.SetKind(LayoutKind::Grid), g.SetCellSize({250, 100});
         },
         {{50, 200, 250, 100}, {300, 200, 250, 100}, {175, 100, 250, 100}}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        SceneObject& object = Element("group", canvas, {600, 400});
        SceneObject* children[] = {&Element("a", object, {100, 50}), &Element("b", object, {200, 50}),
                                   &Element("c", object, {100, 100})};
        children[1]->Rect()->SetPivot({0, 1});  // makes no difference
        c.arrange(object.Add<LayoutGroup>());
        Frames();
        for (size_t i = 0; i < 3; ++i) {
            const Place is = PlaceOf(*children[i]), wanted = c.places[i];
            EXPECT_TRUE(
                std::abs(is.left - wanted.left) < 0.01f && std::abs(is.bottom - wanted.bottom) < 0.01f &&
                std::abs(is.width - wanted.width) < 0.01f && std::abs(is.height - wanted.height) < 0.01f)
                << children[i]->Name() << " is at " << is << ", not at " << wanted;
        }
        object.Destroy();
    }
}

TEST_F(LayoutGroupTest, ChildrenShrinkToTheirLeastSizeInANarrowGroup) {
    SceneObject& row = Element("row", canvas, {300, 100});
    row.Add<LayoutGroup>().SetChildControlsSize(true, false);
    SceneObject& a = Element("a", row, {10, 50});
    SceneObject& b = Element("b", row, {10, 50});
    LayoutElement& element = a.Add<LayoutElement>();
    element.SetPreferredSize({200, -1});
    element.SetMinimumSize({150, 0});
    b.Add<LayoutElement>().SetPreferredSize({200, -1});
    Frames();
    // The children want 400 and need at least 150, with 300 to share. That is (300 - 150) / (400 -
    // 150) = 0.6 of the way from least to wanted: 150 + 0.6 * 50 = 180 and 0.6 * 200 = 120.
    EXPECT_NEAR(a.Rect()->Size().x, 180, 0.01);
    EXPECT_NEAR(b.Rect()->Size().x, 120, 0.01);
    element.SetMinimumSize({250, 0});  // as a tween does
    Frames();
    EXPECT_NEAR(a.Rect()->Size().x, 250, 0.01);
    EXPECT_NEAR(b.Rect()->Size().x, 50, 0.01);
}

TEST_F(LayoutGroupTest, PlacesChildrenAgainOnlyWhenOneOfThemChanges) {
    SceneObject& row = Element("row", canvas, {600, 100});
    LayoutGroup& group = row.Add<LayoutGroup>();
    SceneObject& a = Element("a", row, {100, 50});
    SceneObject& b = Element("b", row, {100, 50});
    SceneObject& ignored = Element("c", row, {200, 50}, {7, 7});
    ignored.Add<LayoutElement>().SetIgnored(true);
    Frames();
    // Two children of 100 centred in 600 start at 200; if the ignored one counted, the row would
    // start at 100.
    EXPECT_EQ(PlaceOf(a).left, 200);
    EXPECT_EQ(ignored.LocalPosition().XY(), (Vec2{7, 7}));

    a.SetLocalPosition({0, 40});  // it jumps
    // An unrelated new object must not make the group place its children, or the jump would be
    // undone.
    scene.Create("somebody else");
    Frames();
    EXPECT_EQ(a.LocalPosition().XY(), (Vec2{0, 40}));
    b.SetActive(false);
    Frames();
    EXPECT_EQ(PlaceOf(a), (Place{250, 25, 100, 50}));
    b.SetActive(true);
    group.Rebuild();  // without waiting for the frame's end
    EXPECT_EQ(PlaceOf(b).left, 300);

    a.Add<LayoutElement>().SetLast(true);
    Frames();
    EXPECT_EQ(PlaceOf(b).left, 200);
    EXPECT_EQ(PlaceOf(a).left, 300);
    a.Get<LayoutElement>()->SetLast(false);
    Frames();

    row.Remove(group);
    // With the group still at work the row would now be 400 wide, and the second child would move
    // to 100 + 300 = 400.
    a.Rect()->SetSize({300, 50});
    Frames();
    EXPECT_EQ(PlaceOf(b).left, 300);
}

TEST_F(LayoutGroupTest, GroupsWithinGroupsSettleInOneFrame) {
    SceneObject& column = Element("column", canvas, {600, 10});
    LayoutGroup& outer = column.Add<LayoutGroup>();
    outer.SetKind(LayoutKind::Column);
    outer.SetFit(false, true);
    outer.SetPadding({0, 5}, {0, 5});
    SceneObject& row = Element("row", column, {10, 10});
    row.Add<LayoutGroup>().SetFit(true, true);
    SceneObject& below = Element("below", column, {50, 30});
    SceneObject& a = Element("a", row, {100, 50});
    Element("b", row, {100, 70});
    Frames();
    // The row has to take its size from its children before the column measures it: 70 for the
    // row, 30 for the element below and 5 + 5 of padding make 110.
    EXPECT_EQ(column.Rect()->Size(), (Vec2{600, 110}));
    EXPECT_EQ(PlaceOf(row), (Place{200, 35, 200, 70}));
    EXPECT_EQ(PlaceOf(below).bottom, 5);
    EXPECT_EQ(PlaceOf(a), (Place{0, 10, 100, 50}));
    a.Rect()->SetSize({100, 100});
    Frames();
    EXPECT_EQ(column.Rect()->Size().y, 140);
    EXPECT_EQ(PlaceOf(row), (Place{200, 35, 200, 100}));
}

// Here a size goes from the outer group inwards although the inner group was made first, so the
// order of creation must not decide the order of layout.
TEST_F(LayoutGroupTest, AnInnerGroupMayBeTheOlderOne) {
    SceneObject& row = Element("row", canvas, {10, 10});
    row.Add<LayoutGroup>().SetAlignment({0, 0.5f});
    SceneObject& a = Element("a", row, {100, 50});
    SceneObject& column = Element("column", canvas, {600, 400});
    LayoutGroup& outer = column.Add<LayoutGroup>();
    outer.SetChildControlsSize(true, true);
    outer.SetExpand(true, true);
    row.SetParent(&column, KeepPlace::Local);
    Frames();
    EXPECT_EQ(PlaceOf(row), (Place{0, 0, 600, 400}));
    // The 175 is (400 - 50) / 2 and shows that the row had its new height by then; with the old
    // height of 10 it would be -20.
    EXPECT_EQ(PlaceOf(a), (Place{0, 175, 100, 50}));
}

}  // namespace
}  // namespace vantrel

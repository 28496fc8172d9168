#include "game/level/play/match_controller.h"

#include "engine/animation/animation_fixture.h"
#include "engine/records/json.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "game/level/play/board_power_ups.h"
#include "test_support/screen_services.h"

namespace vantrel {
namespace {

class MatchControllerTest : public AnimationFixture {
protected:
    MatchControllerTest() {
        _classes.Add({&ClassOf<MatchController>()});
        Value view;
        FromJson(
            R"({"place": [0, 0], "MatchController": {"_tilesContainer": "tiles", "_lockedTileItem": "locked"},
                     "children": [{"name": "tiles", "place": [0, 0]}, {"name": "locked", "place": [0, 0]}]})",
            view);
        rack = _views.Build(scene, view, nullptr, "test").Get<MatchController>();
    }
    /// The slots that are marked as locked.
    std::vector<float> Locked() {
        Step(0.1f);
        std::vector<float> places;
        for (const auto& marker : rack->Object().Find("tiles")->Children())
            places.push_back(marker->LocalPosition().x);
        return places;
    }

    MatchController* rack = nullptr;

private:
    ComponentRegistry _classes;
    ViewFiles _views{assets, _classes};
};

TEST_F(MatchControllerTest, MarksTheSlotsThatAreLockedNow) {
    const float last = MatchController::GetTilePosition(6).x, before = MatchController::GetTilePosition(5).x;
    const struct {
        int slots;
        std::vector<float> locked;
    } cases[] = {{5, {before, last}}, {6, {last}}, {7, {}}};
    for (const auto& [slots, locked] : cases) {
        rack->AddLockedTiles(slots);
        EXPECT_EQ(Locked(), locked) << slots;
    }
}

constexpr char PlainTile[] = R"({"place": [0, 0], "SortingGroup": {}, "TouchArea": {},
    "TileItemView": {"_sortingGroup": ".", "_background": "face", "_iconImage": "icon", "_cover": "cover", "_collider": "."},
    "children": [{"name": "face", "place": [0, 0], "SpriteRenderer": {}}, {"name": "icon", "place": [0, 0], "SpriteRenderer": {}},
                 {"name": "cover", "place": [0, 0], "SpriteRenderer": {}}]})";
constexpr char Play[] = R"({"place": [0, 0], "children": [
    {"name": "board", "place": [0, 3], "BoardView": {"_audioSourcePlayer": "."}, "AudioSourcePlayer": {}},
    {"name": "rack", "place": [0, -6], "children": [
        {"name": "bar", "place": [0, 0], "SpriteRenderer": {}}, {"name": "tiles", "place": [0, 0]}, {"name": "locked", "place": [0, 0]},
        {"name": "effects", "place": [0, 0], "EffectsView": {}, "children": [
            {"name": "trail", "place": [0, 0], "OneShotAnimationView": {}}, {"name": "land", "place": [0, 0], "OneShotAnimationView": {}},
            {"name": "return", "place": [0, 0], "OneShotAnimationView": {}}, {"name": "returned", "place": [0, 0], "OneShotAnimationView": {}}]}],
     "MatchController": {"_bar": "bar", "_tilesContainer": "tiles", "_lockedTileItem": "locked", "_effectsContainer": "effects",
                         "_tileFlyTrailEffects": ["trail"]}}]})";

/// A row of tiles on a board, and the rack below it.
class TilesInRackTest : public testing::Test {
protected:
    void Begin(const std::vector<TileType>& types) {
        LevelData data;
        data.BoardsList.emplace_back().TilesList.resize(types.size());
        GameplayLevel level(data, core.random);
        tiles = level.BoardsList[0].TilesList;
        for (size_t i = 0; i < types.size(); ++i) {
            tiles[i]->TileType = types[i];
            tiles[i]->Position = {2 * static_cast<int>(i) - 7, 0};
        }
        SceneObject& view = *core.views.Create(core.scene, "Play", nullptr);
        board = view.Find("board")->Get<BoardView>();
        rack = view.Find("rack")->Get<MatchController>();
        rack->InitializeView(*board);
        rack->Prepare(Rack::MaxMatchingSlots);
        board->BuildLevelBoards(level, icons);
        core.Frames(1);
    }
    void Take(size_t tile) {
        board->RemoveTileItem(*tiles[tile]);
        rack->AddTile(board->ViewOf(*tiles[tile]));
    }
    int FramesUntilItRests(size_t tile) {
        int frames = 0;
        for (; tiles[tile]->State != TileItemState::Matching && frames < 100; ++frames) core.Frames(1);
        return frames;
    }
    float Shade(size_t tile) {
        return board->ViewOf(*tiles[tile]).Object().Find("cover")->Get<SpriteRenderer>()->Alpha();
    }

    ScreenServices core{
        {{"Tile", PlainTile}, {"Play", Play}}, {[](std::vector<const ComponentClass*>& classes) {
            classes.insert(classes.end(),
                           {&ClassOf<TileItemView>(), &ClassOf<BoardView>(), &ClassOf<MatchController>(),
                            &ClassOf<EffectsView>(), &ClassOf<OneShotAnimationView>()});
        }}};
    GameplayTileIconsConfig icons;
    std::vector<TilePtr> tiles;
    BoardView* board = nullptr;
    MatchController* rack = nullptr;
};

TEST_F(TilesInRackTest, AQuickPlayerDoesNotWaitForATileWhosePlaceMoves) {
    Begin({1, 2, 1, 2});
    Take(0);
    Take(3);
    const int usual = FramesUntilItRests(3);
    core.Seconds(0.5f);
    rack->Prepare(Rack::MaxMatchingSlots);

    int arrivals = 0;
    const Subscription counts = rack->OnItemMoveComplete.Add([&](TileItemView&) { ++arrivals; });
    Take(0);
    Take(1);
    core.Frames(3);
    Take(2);  // goes between the two
    EXPECT_LE(FramesUntilItRests(1), usual);
    core.Seconds(1);
    EXPECT_EQ(arrivals, 3);
    for (const auto& [tile, slot] : {std::pair<size_t, size_t>{0, 0}, {2, 1}, {1, 2}}) {
        const SceneObject& object = board->ViewOf(*tiles[tile]).Object();
        EXPECT_EQ(object.LocalPosition(), MatchController::GetTilePosition(slot)) << tile;
        EXPECT_FLOAT_EQ(object.LocalScale().x, object.LocalScale().y) << tile;
    }
}

TEST_F(TilesInRackTest, ATileOnItsWayDoesNotJumpWhenOthersMakeRoom) {
    for (const int moment : {3, 9, 14}) {
        Begin({1, 2, 3});
        Take(0);
        Take(1);
        core.Seconds(0.5f);
        Take(2);
        const SceneObject& object = board->ViewOf(*tiles[2]).Object();
        Vec3 place = object.LocalPosition();
        for (int frame = 0; frame < 40; ++frame) {
            if (frame == moment) {
                for (const size_t gone : {0u, 1u}) rack->Rules().Remove(*tiles[gone]);
            }
            core.Frames(1);
            EXPECT_LT((object.LocalPosition() - place).Length(), 1) << frame;
            place = object.LocalPosition();
        }
        EXPECT_EQ(place, MatchController::GetTilePosition(0));
    }
}

TEST_F(TilesInRackTest, AFullRackDimsUntilThePlayerGoesOn) {
    Begin({1, 2, 3, 4, 5, 6, 7});
    for (size_t i = 0; i < tiles.size(); ++i) Take(i);
    core.Seconds(1);
    EXPECT_TRUE(rack->Rules().IsLost());
    rack->ShowLoss();
    core.Seconds(1);
    for (size_t i = 0; i < tiles.size(); ++i) EXPECT_EQ(Shade(i), 1) << i;

    BoardPowerUps powerUps(*board, *rack);
    powerUps.TakeThreeOut([this] { rack->ContinuePlay(); });
    core.Seconds(1);
    EXPECT_EQ(rack->Rules().Tiles().size(), 4u);
    for (size_t i = 0; i < tiles.size(); ++i) EXPECT_EQ(Shade(i), 0) << i;
}

/// The second tap would cost coins, although the first one has helped already.
TEST_F(TilesInRackTest, ASecondQuickTapTakesNoOtherThreeOut) {
    Begin({1, 2, 3, 4, 5, 6});
    for (size_t i = 0; i < tiles.size(); ++i) Take(i);
    core.Seconds(1);
    BoardPowerUps powerUps(*board, *rack);
    ASSERT_TRUE(powerUps.CanTakeThreeOut());
    bool canTakeMore = false;
    powerUps.TakeThreeOut([&] { canTakeMore = powerUps.CanTakeThreeOut(); });
    EXPECT_FALSE(powerUps.CanTakeThreeOut());
    core.Seconds(1);
    EXPECT_TRUE(canTakeMore);
}

/// The power-up would come too late, but still be paid.
TEST_F(TilesInRackTest, NoPowerUpIsSoldForARackThatIsAboutToBeFull) {
    Begin({1, 1, 2, 3, 4, 5, 6, 7, 8});
    const BoardPowerUps powerUps(*board, *rack);
    for (size_t i = 0; i < 6; ++i) Take(i);
    EXPECT_TRUE(powerUps.CanCallJoker());
    EXPECT_TRUE(powerUps.CanShuffle());
    Take(6);
    EXPECT_FALSE(powerUps.CanCallJoker());
    EXPECT_FALSE(powerUps.CanShuffle());
}

}  // namespace
}  // namespace vantrel

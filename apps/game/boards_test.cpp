#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <sstream>

#include "apps/game/test_play.h"
#include "engine/records/json.h"
#include "engine/scene/rect_transform.h"
#include "framework/ads/ads_service.h"
#include "framework/core/running_services.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/popups/popup_service.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/inventory/held_price_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/power_up_features.h"
#include "game/level/levels/level_drawing.h"
#include "game/level/outcome/game_over_feature.h"
#include "game/level/play/ftue_records.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/time_booster_button.h"
#include "game/level/special/gift_popups.h"
#include "game/level/special/rope_view.h"
#include "game/level/special/special_rules.h"
#include "game/level/special/yin_yang_collect_view.h"
#include "game/lobby/menu/hamburger_menu.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"
#include "test_support/log_recorder.h"

namespace vantrel {
namespace {

using Change = std::function<void(std::vector<TileData>&)>;

/// Small drawn boards, played in the game itself. Tiles are numbered as they are read.
class BoardsTest : public testing::Test {
protected:
    static void SetUpTestSuite() { game = std::make_unique<TestPlay>("boards_test"); }
    static void TearDownTestSuite() { game.reset(); }
    void TearDown() override { EXPECT_EQ(log.Count(LogType::Exception), 0) << log.lines.back().message; }

    /// `board` is what stands between the braces of a drawing. `change` is for what no drawing can say.
    static void Deal(const std::string& board, const Change& change = {}) {
        LevelData level = ReadLevelFile(R"({"boards": [{"icons": 1, )" + board + "}]}");
        if (change) change(level.BoardsList[0].TilesList);
        game->Begin(level);
    }
    /// The same, and waits until it can be played.
    static void Begin(const std::string& board, const Change& change = {}) {
        Deal(board, change);
        WaitForStart();
        for (const PowerUpKind& powerUp : PowerUps)
            game->Controller()->ButtonOf(powerUp.type)->GiveFreePowerup();
    }
    /// Puts one below all tiles, in the middle of the board.
    static void AddPuzzlePiece(std::vector<TileData>& tiles) {
        TileData piece = MakeTile(SpecialTileType::Puzzle);
        piece.Id = 50;
        piece.Position = {-2, -2};
        piece.TileSize = BigTileSize;
        piece.Layer = -100;
        tiles.insert(tiles.begin(), piece);
    }
    static void WaitForStart() {
        game->Frame();
        game->WaitFor("a board to start", [] {
            CloseAll();
            return game->Controller()->IsLevelStarted() || game->Ended() != TestPlay::End::None;
        });
    }
    static void SetFlags(std::map<std::string, bool> flags) {
        RunningServices::Find<ABTestingService>()->InitFlags(std::move(flags));
    }
    /// Lets players choose advertisements, which are over at once.
    static void OfferAdvertisements(bool areOffered) {
        RunningServices::Find<FeatureResolver>()
            ->Resolve<GameContentFeature>()
            ->GameContent(&AdsSettings::adPlacementFlags)
            .data.emplace()
            .active = areOffered;
        RunningServices::Find<AdsService>()->SetActive(!areOffered);
    }
    static void CloseAll() {
        auto* popups = RunningServices::Find<PopupService>();
        if (popups->IsActiveAnyPopup()) popups->CloseCurrent();
    }
    /// The offer of one more try at a gift, while it is there.
    static GiftTileRefillPopupView* GiftOffer() {
        for (const auto& root : game->Game().scene.Roots()) {
            auto* offer = root->Get<GiftTileRefillPopupView>();
            if (offer && root->IsActive()) return offer;
        }
        return nullptr;
    }
    static TilePtr Tile(int id) {
        for (const TilePtr& tile : Feature().GameplayLevelData()->BoardsList[0].TilesList) {
            if (tile->Id == id) return tile;
        }
        return nullptr;
    }
    static GameplayFeature& Feature() {
        return *RunningServices::Find<FeatureResolver>()->Resolve<GameplayFeature>();
    }
    static TileBoard& Board() { return game->View()._boardView->Current(); }
    static std::vector<int> InRack() {
        std::vector<int> ids;
        for (const TilePtr& tile : game->View()._matchController->Rules().Tiles()) ids.push_back(tile->Id);
        std::ranges::sort(ids);
        return ids;
    }
    /// The tile that a belt or a lift offers.
    static TilePtr Offered() {
        for (const TilePtr& tile : Board().GetExposedOnly()) {
            if (tile->IsMember()) return tile;
        }
        return nullptr;
    }
    static void Touch(const GameplayTileData& tile) {
        game->Press(game->View()._boardView->ViewOf(tile).Object().WorldPosition().XY());
    }
    static void Use(ItemType powerUp) {
        game->Press(game->Controller()->ButtonOf(powerUp)->View()->Object().Rect()->WorldCenter());
    }
    /// Numbers of tiles to touch, "offered" for that of a lift, "last" for the uppermost one, names of
    /// power-ups, and "-" for a pause.
    /// Without one, the next touch comes 0.1 seconds later.
    static void Play(const std::string& steps) {
        const std::map<std::string, ItemType> powerUps{{"undo", ItemType::UndoPowerUp},
                                                       {"out", ItemType::ThreeOutPowerUp},
                                                       {"shuffle", ItemType::ShufflePowerUp},
                                                       {"joker", ItemType::JokerPowerUp}};
        std::istringstream words(steps);
        for (std::string word; words >> word;) {
            if (word == "-") {
                game->Wait(1.5f);
            } else if (const auto powerUp = powerUps.find(word); powerUp != powerUps.end()) {
                Use(powerUp->second);
            } else {
                Touch(word == "offered" ? *Offered()
                      : word == "last"  ? *Board().Tiles().back()
                                        : *Tile(std::stoi(word)));
            }
            game->Wait(0.1f);
        }
    }

    static std::unique_ptr<TestPlay> game;
    LogRecorder log;
};

std::unique_ptr<TestPlay> BoardsTest::game;

/// A tile can't be taken back any more once a move has shown something new, has put another tile in its
/// place, or has changed the rest of the rack. Tiles that leave the board by themselves make no difference.
TEST_F(BoardsTest, UndoBringsTheLastTileBack) {
    const struct {
        const char *what, *board, *steps;
        int back;  ///< who comes back, 0 for nobody
        Change change = {};
    } cases[] = {
        {"the last of two", R"("layers": [["ooo", "ooo"]])", "1 4 -", 4},
        {"a chain breaks beside it", R"("layers": [["coo", "ooo"]])", "2 -", 2},
        {"a chain breaks everywhere", R"("layers": [["c..o..c", "c..c..c"]])", "2 -", 2},
        {"the dragon melts ice", R"("layers": [["fff", "*oo", "ooo"]])", "1 2 3 - 5 - -", 5},
        {"gongs leave", R"("layers": [["bbb", "Boo", "o"]])", "1 2 3 - 5 - -", 5},
        {"a puzzle piece leaves", R"("layers": [["o.....o", "", "", "", "o"]])", "3 - -", 3,
         [](std::vector<TileData>& tiles) {
             AddPuzzlePiece(tiles);
             tiles.back().Position = {0, 0};
         }},
        {"a face-down tile turns by itself", R"("layers": [["o..?..o"], ["o..", "o", "o.."]])", "5 -", 5},
        {"a bag is opened", R"("bag": 3, "layers": [["G..o..o", "o"]])", "2 1 - -", 2},
        {"a box puts the next tile in its place", R"("box": 3, "layers": [["X..o..o", "o......"]])", "4 -",
         4},
        {"a match", R"("layers": [["111", "ooo"]])", "1 2 3 -", 0},
        {"after a match", R"("layers": [["111", "ooo"]])", "1 2 3 - 4 -", 4},
        {"a key flies", R"("layers": [["L..k..o", "o"], ["o"]])", "3 5 -", 0},
        {"a rope pulls", R"("layers": [["xxo", "ooo"]])", "1 - -", 0},
        {"a joker", R"("layers": [["+oo", "ooo", "o"]])", "2 1 -", 0},
        {"a wrapped tile", R"("layers": [["poo", "ooo"]])", "2 1 -", 0},
        {"a tile from a lift", R"("lift": 3, "layers": [["E.ooo"]])", "2 - offered -", 0},
        {"a tile from a belt", R"("belt": 3, "layers": [[">>.ooo"]])", "2 offered -", 0},
        {"three out", R"("layers": [["123", "123", "123"]])", "1 2 3 - out -", 0},
        {"shuffle", R"("layers": [["123", "123", "123"]])", "1 - shuffle - -", 0},
        {"the joker", R"("layers": [["123", "123", "123"]])", "1 4 2 - joker - -", 0},
    };
    for (const auto& test : cases) {
        Begin(test.board, test.change);
        Play(test.steps);
        const std::vector<int> before = InRack();
        Play("undo -");
        std::vector<int> after = InRack();
        if (test.back) {
            after.push_back(test.back);
            std::ranges::sort(after);
            EXPECT_EQ(Tile(test.back)->State, TileItemState::Exposed) << test.what;
        }
        EXPECT_EQ(after, before) << test.what;
    }
}

/// The label hangs over the button's edge.
TEST_F(BoardsTest, ATouchOnTheLabelOfAPowerUpUsesIt) {
    for (const float height : {0.25f, 0.0f, -0.25f}) {
        Begin(R"("layers": [["ooo"]])");
        Play("1 -");
        const SceneObject* label =
            game->Controller()->ButtonOf(ItemType::UndoPowerUp)->View()->Object().Find("free/chip");
        game->Press(label->Rect()->WorldCenter() + Vec2{0, height});
        game->Wait(1.5f);
        EXPECT_EQ(InRack(), std::vector<int>{}) << height;
    }
}

/// A move also counts if a power-up or a rope makes it. The move that uncovers a tile does not count for that
/// tile.
TEST_F(BoardsTest, EveryMoveCountsOnce) {
    const struct {
        const char *what, *board, *steps;
        int GameplayTileData::*count;  ///< of the first tile
        int left;
        Change change = {};
    } cases[] = {
        {"three tiles", R"("fuse": 9, "layers": [["too", "ooo"]])", "2 4 5 -",
         &GameplayTileData::TickingBombTaps, 6},
        {"a joker that was called", R"("fuse": 9, "layers": [["t11", "1oo"]])", "2 3 - joker - -",
         &GameplayTileData::TickingBombTaps, 6},
        {"a rope that pulls the bomb itself", R"("fuse": 1, "layers": [["too", "ooo"]])", "2 - -",
         &GameplayTileData::TickingBombTaps, 1,
         [](std::vector<TileData>& tiles) { tiles[0].Connections = {2}; }},
        {"a chain that breaks only now", R"("layers": [["coo", "ooo"]])", "2 -",
         &GameplayTileData::WaterSteps, 4,
         [](std::vector<TileData>& tiles) { tiles[0].SpecialEffects = {SpecialTileEffect::Water}; }},
    };
    for (const auto& test : cases) {
        Begin(test.board, test.change);
        const TilePtr tile = Tile(1);
        Play(test.steps);
        EXPECT_EQ((*tile).*test.count, test.left) << test.what;
    }
}

TEST_F(BoardsTest, WaterCountsForWhoeverTakesItInTime) {
    for (const char* steps : {"1 -", "2 3 - joker - -"}) {  // the joker sends the third one away
        Begin(R"("layers": [["ooo"]])",
              [](std::vector<TileData>& tiles) { tiles[0].SpecialEffects = {SpecialTileEffect::Water}; });
        Play(steps);
        EXPECT_EQ(Feature().CollectedWaterTiles, 1) << steps;
    }
}

TEST_F(BoardsTest, TilesCanBeTakenWhileOthersMove) {
    Begin(R"("bag": 3, "layers": [["G..o..o", "o"]])");
    Play("1 2 3 -");
    EXPECT_EQ(InRack(), (std::vector{2, 3})) << "while the bag's tiles flew";

    Begin(R"("belt": 4, "layers": [[">>", "oo"]])");
    Play("4 5 -");
    EXPECT_EQ(InRack(), (std::vector{4, 5}));

    Begin(R"("lift": 4, "layers": [["E.ooo", "", "oo"]])");
    Play("offered");
    const TilePtr next = Offered();
    Play("2");
    EXPECT_EQ(Offered(), next) << "who is quick gets what the lift has just brought up";
    Play("- 3 -");
    EXPECT_NE(Offered(), next);
}

/// The second of two quick taps, and one on a lift that has just begun to move, are meant for the tile that
/// was there before.
TEST_F(BoardsTest, ASecondQuickTapTakesNoTileThatHasJustArrived) {
    Begin(R"("belt": 4, "layers": [[">>", "oo"]])");
    const Vec2 end = game->View()._boardView->ViewOf(*Offered()).Object().WorldPosition().XY();
    game->Press(end);
    game->Wait(0.3f);
    game->Press(end);
    EXPECT_EQ(InRack().size(), 1u);

    Begin(R"("lift": 4, "layers": [["E.ooo", "", "oo"]])");
    const Vec2 top = game->View()._boardView->ViewOf(*Offered()).Object().WorldPosition().XY();
    Play("2");
    game->Press(top);
    Play("-");
    EXPECT_EQ(InRack(), std::vector{2});

    Begin(R"("box": 3, "layers": [["X..o..o", "o......"]])");
    Play("4 -");
    const Vec2 mouth = game->View()._boardView->ViewOf(*Board().Tiles().back()).Object().WorldPosition().XY();
    game->Press(mouth);
    game->Wait(0.2f);
    game->Press(mouth);
    game->Wait(0.3f);
    EXPECT_EQ(InRack().size(), 2u);
}

/// A quick player may act at any moment while something leaves the board or the rack.
TEST_F(BoardsTest, FlyingTilesArriveWhateverElseMoves) {
    Begin(R"("lift": 3, "layers": [["E..k..o", "o"], ["o"]])", [](std::vector<TileData>& tiles) {
        tiles[0].GoodyBagTiles = {{SpecialTileType::Lock, 1, 0}, {SpecialTileType::Undefined, 3, 0}};
    });
    const auto countLocks = [] { return CountTiles(Board().Tiles(), SpecialTileType::Lock); };
    Play("5");
    game->Wait(1);
    EXPECT_EQ(countLocks(), 1) << "it is just opening";
    Play("4 -");
    EXPECT_EQ(countLocks(), 0) << "and the lift has turned";

    Begin(R"("layers": [["111", "222", "+"]])");
    Play("1 2 4 - out 7 3 - - -");
    for (const TilePtr& tile : Board().GetExposedOnly()) {
        Touch(*tile);
        game->Wait(0.5f);
    }
    game->Wait(2);
    EXPECT_EQ(InRack(), std::vector<int>()) << "a joker took its icon while others with it left the rack";
}

TEST_F(BoardsTest, ARopePullsUntilTheNextTileHasLanded) {
    Begin(R"("layers": [["x..x..x", "ooo"]])");
    const auto waitForRack = [](size_t count) {
        for (int frame = 0; frame < 120 && InRack().size() < count; ++frame) game->Frame();
        for (int frame = 0; frame < 120 && !game->View()._matchController->Rules().IsAtRest(); ++frame)
            game->Frame();
        return game->View()._boardView->CurrentContainer().GetAllBelow<RopeView>().size();
    };
    EXPECT_EQ(waitForRack(0), 2u);
    Touch(*Tile(1));
    EXPECT_EQ(waitForRack(1), 2u) << "the first has landed";
    EXPECT_EQ(waitForRack(2), 1u);
    Play("-");
    EXPECT_EQ(waitForRack(0), 0u);
}

/// The second tile can't be pulled, since it is frozen.
TEST_F(BoardsTest, ATileThatWasTakenHasLeftItsRope) {
    const auto begin = [] {
        Begin(R"("layers": [["*.o.fff", "oooo"]])",
              [](std::vector<TileData>& tiles) { tiles[1].Connections = {1}; });
    };
    const auto countRopes = [] {
        return game->View()._boardView->CurrentContainer().GetAllBelow<RopeView>().size();
    };
    begin();
    EXPECT_EQ(countRopes(), 1u);
    Play("2 undo -");
    EXPECT_EQ(countRopes(), 0u) << "also when it is back";

    begin();
    Play("2 -");
    game->ComeBack();
    WaitForStart();
    EXPECT_EQ(countRopes(), 0u) << "it lies in the rack";
}

/// The gift lies open only when all is at rest.
TEST_F(BoardsTest, AGiftThatTheLastMoveUncoversIsOpened) {
    const struct {
        const char *what, *board, *steps;
    } cases[] = {
        {"a night", R"("gift": 1, "lantern": 1, "layers": [["g......", "oooooo"], ["N......", ""]])", "2"},
        {"a lantern that waits for nobody",
         R"("gift": 1, "lantern": 0, "layers": [["g......", "oooooo"], ["N......", ""]])", "2"},
        {"a curtain", R"("gift": 6, "layers": [["g......", "oooooo"], ["V......", ""]])", "2 3 4 5 6 7"},
    };
    for (const auto& test : cases) {
        Begin(test.board);
        const TilePtr gift = Tile(1);
        Play(test.steps);
        for (int frame = 0; frame < 240 && gift->State != TileItemState::Destroying; ++frame) {
            game->Frame();
            EXPECT_FALSE(RunningServices::Find<PopupService>()->IsActiveAnyPopup()) << test.what;
        }
        EXPECT_EQ(gift->State, TileItemState::Destroying) << test.what;
    }
}

TEST_F(BoardsTest, FaceDownTilesTurnWhereverTheyLie) {
    SetFlags({{"reveal_on_tap", true}});
    Begin(R"("lift": 3, "layers": [["E"]])", [](std::vector<TileData>& tiles) {
        tiles[0].GoodyBagTiles = {{SpecialTileType::Flipped, 3, 0}};
    });
    Play("offered - offered - offered - offered - offered - offered - -");
    EXPECT_EQ(game->Ended(), TestPlay::End::Won);
    SetFlags({});
}

/// A second tap on a pile is meant for the tile that has just left it. Other piles have nothing to do with
/// it.
TEST_F(BoardsTest, EachFaceDownPileWaitsForItsOwnTile) {
    Begin(R"("pile": 3, "layers": [["P.....P"]])", [](std::vector<TileData>& tiles) {
        for (TileData& pile : tiles) pile.SpecialTileType = SpecialTileType::Flipped;
    });
    const std::vector<TilePtr> tops = Board().GetExposedOnly();
    ASSERT_EQ(tops.size(), 2u);
    const Vec2 place = game->View()._boardView->ViewOf(*tops[1]).Object().WorldPosition().XY();
    const auto countOnSecond = [cell = tops[1]->Position] {
        return std::ranges::count(Board().Tiles(), cell, [](const TilePtr& tile) { return tile->Position; });
    };
    Touch(*tops[0]);
    game->Wait(0.2f);
    game->Press(place);
    EXPECT_EQ(countOnSecond(), 2) << "while the first one's tile flies";
    game->WaitFor("the first one's tile to land", [&] { return tops[0]->IsPlain(); });
    game->Press(place);
    EXPECT_EQ(countOnSecond(), 2) << "while its own tile flies";
    game->Wait(0.5f);
    game->Press(place);
    EXPECT_EQ(countOnSecond(), 1);
}

TEST_F(BoardsTest, ThreeOutLieBelowAllThatABagThrowsOutAndStayThereInAnyWindow) {
    Begin(R"("bag": 9, "layers": [["123", "123", "123", "", "", "G"]])");
    Play("1 2 3 - out - 10 - -");
    const auto height = [](const TilePtr& tile) {
        return game->View()._boardView->ViewOf(*tile).Object().WorldPosition().y;
    };
    for (const Vec2i window : {Vec2i{550, 1200}, {1200, 1200}, {550, 1200}}) {
        game->Game().camera.SetPixels(window);
        game->Frame();
        float lowest = 100, out = -100;
        for (const TilePtr& tile : Board().Tiles()) {
            if (tile->Position.y <= OutRow)
                out = std::max(out, height(tile));
            else
                lowest = std::min(lowest, height(tile));
        }
        const float size = 2 * CellSize * game->View()._boardView->CurrentGround().LocalScale().y;
        EXPECT_GE(lowest - out, size - 0.01f) << window.x;
        EXPECT_GE(out - size / 2, game->View()._matchController->FreePlace().y + CellSize) << window.x;
    }
}

TEST_F(BoardsTest, EveryTileCanBeTakenHoweverItWasDrawn) {
    const struct {
        const char *what, *board, *steps;
        Change change;
    } cases[] = {
        {"a joker that is marked as open", R"("layers": [["+ooo"]])", "2 1 - 3 4 - -",
         [](std::vector<TileData>& tiles) { tiles[0].Revealed = true; }},
        {"a low lift", R"("lift": 2, "layers": [["E.o"]])", "offered - offered - 2 - -",
         [](std::vector<TileData>& tiles) { tiles[0].TileSize = TileSize; }},
        {"a lift whose lower half is covered",
         R"("lift": 3, "layers": [["E", "ooo", "ooo"]])",
         "offered - offered - offered - 2 3 4 - 5 6 7 - -",
         {}},
        {"beside a broad curtain", R"("layers": [["oooooo"], ["V"]])", "1 2 3 - - 4 5 6 - - -",
         [](std::vector<TileData>& tiles) {
             tiles[6].TileSize = BigTileSize;
             tiles[6].Position = {0, 0};
             for (int i = 0; i < 6; ++i) tiles[static_cast<size_t>(i)].Position = {i % 2 * 6 - 2, i / 2 * 2};
         }},
        {"bamboo on all tiles", R"("layers": [["ccc"]])", "1 2 3 - -", {}},
    };
    for (const auto& test : cases) {
        Begin(test.board, test.change);
        game->Wait(1);
        Play(test.steps);
        EXPECT_EQ(game->Ended(), TestPlay::End::Won) << test.what;
    }
}

/// A tile is thicker than its cells, a curtain isn't, and what is buried doesn't answer for what lies on it.
TEST_F(BoardsTest, ATouchMeansTheTileThatIsSeenThere) {
    Begin(R"("gift": 9, "lantern": 9, "layers": [["g.o.o", "o.o.o", "", "oooo."], ["N...V", "", "", ""]])");
    game->Wait(3);    // the gift shows itself first
    Play("7 8 9 -");  // half of the curtain rolls up
    const struct {
        const char* what;
        int tile;
        float height;
        const char* touched;
    } cases[] = {{"a lantern on a gift", 1, 0, "Tile_11"},
                 {"the upper end of a tile", 5, 0.65f, "Tile_5"},
                 {"the lower end of a tile", 5, -0.84f, "Tile_5"},
                 {"the lower end of one that the next row hides", 2, -0.84f, "Tile_5"},
                 {"a curtain", 3, 0, "Tile_12"},
                 {"the upper end of a tile below a curtain", 6, 0.65f, "Tile_6"}};
    for (const auto& [what, tile, height, touched] : cases) {
        const Vec2 place = game->View()._boardView->ViewOf(*Tile(tile)).Object().ToWorld({0, height});
        const Drawable* element = game->Game().input.ElementAt(game->Game().scene, place);
        EXPECT_EQ(element ? element->Object().Name() : "nothing", touched) << what;
    }
}

/// The rules say that the tiles lie open, but the lock takes each touch.
TEST_F(BoardsTest, TilesThatNoTouchCanReachAreSetFree) {
    Begin(R"("layers": [["ooo.L"]])");
    game->Wait(1);
    game->View()._boardView->ViewOf(*Tile(4)).Object().SetLocalScale(8);
    Play("1 2 3 -");
    EXPECT_EQ(InRack(), std::vector<int>());
    game->Wait(3);
    Play("1 2 3 - -");
    EXPECT_EQ(game->Ended(), TestPlay::End::Won);
}

TEST_F(BoardsTest, AShuffleLeavesBreakingTilesAlone) {
    Begin(R"("layers": [["bbb", "Boo", "o"]])");
    const SceneObject& gong = game->View()._boardView->ViewOf(*Tile(4)).Object();
    Play("1 2 3");
    for (int frame = 0; frame < 300 && gong.LocalScale().x > 0.9f; ++frame) game->Frame();
    Play("shuffle");
    EXPECT_LT(gong.LocalScale().x, 0.9f);
}

TEST_F(BoardsTest, AFlagLetsTilesOnARopeWaitUntilAllLieOpen) {
    SetFlags({{"connected_exposed", true}});
    Begin(R"("layers": [["o..o"], ["...o"]])", [](std::vector<TileData>& tiles) {
        tiles[0].Connections = {2};
        tiles[1].Connections = {1};
    });
    Play("1 -");
    EXPECT_EQ(InRack(), std::vector<int>());
    Play("3 1 - - -");
    EXPECT_EQ(game->Ended(), TestPlay::End::Won);
    SetFlags({});
}

TEST_F(BoardsTest, OfAPileOnARopeOnlyTheUppermostTileHasToLieOpen) {
    SetFlags({{"connected_exposed", true}});
    Begin(R"("pile": 3, "layers": [["P..o..o", "oooo"]])", [](std::vector<TileData>& tiles) {
        tiles[0].Connections = {2};
        tiles[1].Connections = {1};
    });
    Play("2 - - -");
    EXPECT_EQ(Board().Tiles().size(), 5u);
    SetFlags({});
}

TEST_F(BoardsTest, ABoardThatWasLeftComesBackAsItWas) {
    const auto look = [] {
        std::map<int, std::string> tiles;
        for (const TilePtr& tile : Board().Tiles()) {
            tiles[tile->Id] = ToJson<PlayedTile>(*tile) + (LeadsOn(*tile) ? " open" : "");
            for (const TilePtr& held : tile->GoodyBagTileDatas) tiles[held->Id] = "held";
        }
        for (const int id : InRack()) tiles[id] = "in the rack";
        return tiles;
    };
    const struct {
        const char *what, *board, *steps;
    } cases[] = {
        {"melted ice", R"("layers": [["fff", "*oo"]])", "1 2 3 -"},
        {"fires that are left", R"("layers": [["fff", "*oo"]])", "1 2 -"},
        {"a gong that has gone", R"("layers": [["bbb", "ooo"], ["", "B"]])", "1 2 3 -"},
        {"a stone that has gone", R"("layers": [["hhh", "ooo"]])", "1 2 3 -"},
        {"a stone", R"("layers": [["hhh", "ooo"]])", "1 2 -"},
        {"bamboo that is broken", R"("layers": [["coo", "..C", "ooooo"]])", "2 3 -"},
        {"an open bag", R"("bag": 3, "layers": [["G..o..o", "o"]])", "1 - - 2 3 -"},
        {"a box that has dealt", R"("box": 3, "layers": [["X..ooo", ""]])", "last - 2 -"},
        {"a belt", R"("belt": 4, "layers": [[">>>", "ooooo"]])", "offered - 6 -"},
        {"a lift", R"("lift": 4, "layers": [["E......", "", "ooooo"]])", "offered - last -"},
        {"a curtain that is half open", R"("layers": [["V..", "...", "oooooo"]])", "2 3 4 - 5 -"},
        {"a lantern that has counted", R"("lantern": 5, "layers": [["N..ooo"]])", "2 3 -"},
        {"a bomb that has counted", R"("fuse": 5, "layers": [["t.ooooo"]])", "2 3 -"},
        {"icons that have wandered", R"("icons": 3, "layers": [["sss.111", "ssssss"]])", "4 5 -"},
        {"a frog that has turned", R"("layers": [["j.ooooo"]])", "2 -"},
        {"a tile that was turned over", R"("layers": [["?oooo"], ["o"]])", "6 -"},
        {"a joker that has taken its icon", R"("layers": [["111+", "111222"]])", "1 4 -"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.what);
        Begin(test.board);
        Play(test.steps);
        const auto before = look();
        const int slots = game->View()._matchController->Rules().SlotsCount();
        game->ComeBack();
        WaitForStart();
        Play("-");
        EXPECT_EQ(look(), before);
        EXPECT_EQ(game->View()._matchController->Rules().SlotsCount(), slots);
    }
}

/// The game may end at any moment, also just before a board is over.
TEST_F(BoardsTest, ABoardThatComesBackFullOrClearedIsOver) {
    const struct {
        const char *what, *board, *steps, *stepsAfter;
        TestPlay::End end;
    } cases[] = {
        {"a full rack", R"("layers": [["1234567", "1234567", "1234567"]])", "1 2 3 4 5 6 7", "",
         TestPlay::End::Lost},
        {"a cleared board", R"("layers": [["ooo"]])", "1 2 3", "", TestPlay::End::Won},
        {"a joker that has taken its icon", R"("layers": [["11+", "1"]])", "1 3 -", "last - -",
         TestPlay::End::Won},
        {"a joker that nobody needs", R"("layers": [["ooo+"]])", "1 2 3 3 3 4", "", TestPlay::End::Won},
    };
    for (const auto& test : cases) {
        Begin(test.board);
        Play(test.steps);
        game->ComeBack();
        WaitForStart();
        Play(test.stepsAfter);
        game->Wait(2);
        EXPECT_EQ(game->Ended(), test.end) << test.what;
    }
}

TEST_F(BoardsTest, ABoardThatWasLeftUntouchedComesBackWithTheSameIcons) {
    const auto icons = [] {
        std::vector<TileType> types;
        for (const TilePtr& tile : Board().Tiles()) types.push_back(tile->TileType);
        return types;
    };
    Begin(R"("layers": [["1234567", "1234567", "1234567"]])");
    const std::vector<TileType> before = icons();
    game->ComeBack();
    WaitForStart();
    EXPECT_EQ(icons(), before);
    EXPECT_FALSE(game->IsBoardLost());
}

/// Tiles are known by their numbers, which may mean others by then.
TEST_F(BoardsTest, ABoardThatWasChangedMeanwhileBeginsAnew) {
    Begin(R"("layers": [["111222"]])");
    Play("1 4 -");
    game->ComeBackTo(ReadLevelFile(R"({"boards": [{"icons": 1, "layers": [["333111", "222"]]}]})"));
    WaitForStart();
    EXPECT_EQ(InRack(), std::vector<int>());
    EXPECT_EQ(Board().Tiles().size(), 9u);
    EXPECT_TRUE(game->IsBoardLost());
}

TEST_F(BoardsTest, TheLastTouchThatCanBePaidEndsThePlay) {
    const struct {
        const char *what, *board, *steps;
        TestPlay::End end;
    } cases[] = {
        {"it clears the board", R"("layers": [["ooo"]])", "1 2 3", TestPlay::End::Won},
        {"it takes a tile", R"("layers": [["ooo", "ooo"]])", "1 2 4", TestPlay::End::Lost},
        {"the tile stays", R"("layers": [["ooo", "..c", "..o", "..o"]])", "1 2 4", TestPlay::End::Lost},
    };
    for (const auto& test : cases) {
        Begin(test.board);
        game->LimitTouches(3);
        Play(test.steps);
        game->Wait(3);
        EXPECT_EQ(game->Ended(), test.end) << test.what;
    }
}

/// Its bomb would go off two seconds after the move.
TEST_F(BoardsTest, AnOldBoardDoesNothingOnceTheNextOneIsAskedFor) {
    Begin(R"("fuse": 1, "layers": [["too", "ooo"]])");
    Play("2");
    game->Wait(1.75f);
    Begin(R"("layers": [["ooo"]])");
    game->Wait(1);
    EXPECT_EQ(game->Ended(), TestPlay::End::None);
    EXPECT_FALSE(Feature().BombExploded());
}

TEST_F(BoardsTest, ALevelIsNotLostWhileTilesLeaveByThemselves) {
    const struct {
        const char *what, *board, *steps;
    } cases[] = {
        {"jokers fill the rack, and a lantern goes out",
         R"("lantern": 7, "layers": [["N......", "+++++++"]])", "2 3 4 5 6 7 8 - -"},
        {"a joker sends the bomb away", R"("fuse": 3, "layers": [["too", "+"]])", "2 3 4 - - -"},
    };
    for (const auto& test : cases) {
        Begin(test.board);
        Play(test.steps);
        EXPECT_EQ(game->Ended(), TestPlay::End::Won) << test.what;
    }
}

/// The last jokers become clovers while the rack still moves its tiles.
TEST_F(BoardsTest, TheLastJokerLandsWhenThreeAlikeHaveJustLeft) {
    Begin(R"("layers": [["ooo", "+++"]])");
    Play("1 2 3 4 5");
    game->Wait(0.2f);
    Play("6 - -");
    EXPECT_EQ(game->Ended(), TestPlay::End::Won);
}

/// An undo, which both of them offer, takes the last tile back, and the play goes on.
TEST_F(BoardsTest, ABombComesBeforeTheRackThatIsFullWithTheSameMove) {
    auto* user = RunningServices::Find<FeatureResolver>()->Resolve<UserStateFeature>();
    user->UserStateData()->currencyData.infiniteUndoPuExpireTime = 0;  // those who try levels have them for nothing
    Begin(R"("fuse": 7, "layers": [["t112233", "123444o", "o"]])");
    Play("2 3 4 5 6 7 11 - - -");
    EXPECT_EQ(game->Ended(), TestPlay::End::Lost);
    EXPECT_TRUE(Feature().BombExploded());
    game->Controller()->ButtonOf(ItemType::UndoPowerUp)->Withdraw();  // the free one
    user->UserStateData()->currencyData.undoPowerUps = 2;
    EXPECT_TRUE(RunningServices::Find<FeatureResolver>()->Resolve<GameOverFeature>()->TryPlayOnPrice());
    EXPECT_EQ(user->UserStateData()->currencyData.undoPowerUps, 1) << "it costs one";
    Play("-");
    EXPECT_EQ(InRack(), (std::vector{2, 3, 4, 5, 6, 7}));
    EXPECT_TRUE(game->Controller()->IsLevelStarted());
}

/// Without any undo left, the button would lead into the shop.
TEST_F(BoardsTest, NoUndoIsOfferedWhileThreeAlikeMeet) {
    Begin(R"("layers": [["ooo", "ooo"]])");
    int uses = 0;
    const Subscription counts =
        game->Controller()->ButtonOf(ItemType::UndoPowerUp)->OnClick.Add([&] { ++uses; });
    Play("1 2 3");
    game->WaitFor("three alike to match", [] { return Tile(1)->State == TileItemState::ThreeMatched; });
    Play("undo");
    EXPECT_EQ(uses, 0);
    Play("- 4 undo");
    EXPECT_EQ(uses, 1);
}

/// The hint ends when a power-up helps.
TEST_F(BoardsTest, TheHintAtThePowerUpsComesAgainWithEachTileThatDoesNotHelp) {
    Begin(
        R"("layers": [["1234567", "1234567"], ["8888888", "8888888"], ["8999999", "9999999"], ["1234567", "99"]])");
    const auto* hint = game->View()._powerUpHintTooltipView->Object().Get<CanvasGroup>();
    Play("43 44 45 46 47 -");
    EXPECT_EQ(hint->Alpha(), 1);
    game->Wait(3);
    EXPECT_EQ(hint->Alpha(), 0);
    Play("48 -");
    EXPECT_EQ(hint->Alpha(), 1);
    Play("shuffle");
    game->Wait(0.6f);
    EXPECT_EQ(hint->Alpha(), 0);
}

/// Others that are free as well, by lucky petals, may have nothing to do just then.
TEST_F(BoardsTest, ANewPowerUpIsPointedAtUntilItIsUsed) {
    Begin(R"("layers": [["ooo", "ooo"]])");
    Play("1 2 -");
    UsePowerUpView& guide = *game->View()._usePowerUpView;
    guide.Show(game->Controller()->ButtonOf(ItemType::JokerPowerUp)->View()->Object(), "");
    Play("-");
    EXPECT_TRUE(guide.Object().IsActive());
    Play("joker");
    EXPECT_FALSE(guide.Object().IsActive());
}

/// The second of two quick taps is not meant for one of the player's own.
TEST_F(BoardsTest, AFreePowerUpTakesNoOtherAlong) {
    Begin(R"("layers": [["123456", "123456", "123456"]])");
    Play("1 2 3 4 5 6 -");
    game->Controller()->ButtonOf(ItemType::ThreeOutPowerUp)->GiveFreePowerup();
    Play("out");
    game->Wait(0.3f);
    Play("out -");
    EXPECT_EQ(InRack().size(), 3u);
    Play("out -");
    EXPECT_EQ(InRack().size(), 0u);
}

/// The price comes back if the game ends then.
TEST_F(BoardsTest, WhoOnlyReadsAHintHasNotUsedUpThePrice) {
    Begin(R"("layers": [["*oo", "fff"]])");
    bool isUsedUp = false;
    RunningServices::Find<FeatureResolver>()->Resolve<HeldPriceFeature>()->Hold({}, [&] { isUsedUp = true; });
    Touch(*Tile(1));
    EXPECT_FALSE(isUsedUp) << "ice has only said what melts it";
    Touch(*Tile(2));
    EXPECT_TRUE(isUsedUp);
}

TEST_F(BoardsTest, AnAdvertisementPaysForOneJokerALevel) {
    OfferAdvertisements(true);
    Begin(R"("layers": [["ooo"]])");
    auto* inventory = RunningServices::Find<InventoryService>();
    inventory->Withdraw(Some(ItemType::JokerPowerUp, inventory->GetAmount(ItemType::JokerPowerUp)));
    auto* joker = game->Controller()->ButtonOf(ItemType::JokerPowerUp);
    joker->Withdraw();  // the first one of all is free
    std::vector<int64_t> prices;
    for (int i = 0; i < 3; ++i) {
        prices.push_back(TotalOf(joker->Price()._coins));
        joker->Withdraw();
    }
    EXPECT_EQ(prices, (std::vector<int64_t>{0, 900, 900}));
    Deal(R"("layers": [["ooo"]])");
    WaitForStart();
    EXPECT_FALSE(joker->Price().Any()) << "the next level has one, too";
    OfferAdvertisements(false);
}

TEST_F(BoardsTest, AnAdvertisementPaysForOneMoreTryAtAGift) {
    OfferAdvertisements(true);
    Begin(R"("gift": 1, "layers": [["g......", "oooooo"], ["V......", ""]])");
    int films = 0;
    for (const char* move : {"2 - -", "3 - -", "4 - -"}) {
        Play(move);
        if (const auto* offer = GiftOffer()) {
            offer->_watchAdButton->Click();
            ++films;
        }
    }
    EXPECT_EQ(films, 1);
    OfferAdvertisements(false);
}

TEST_F(BoardsTest, APuzzlePieceStaysUntilThePlayerHasReadWhatItIs) {
    auto* user = RunningServices::Find<FeatureResolver>()->Resolve<UserStateFeature>();
    std::erase(user->Part<FTUERecord>().ftueData.unlockMechanicsPopup, int(SpecialTileType::Puzzle));
    Deal(R"("layers": [["o.....o", "", "", "", "", "", "o"]])", AddPuzzlePiece);
    game->Wait(0.5);
    const SceneObject& piece = game->View()._boardView->ViewOf(*Tile(50)).Object();
    EXPECT_FALSE(piece.IsActive()) << "it doesn't fall with the others";
    game->WaitFor("the popup", [] { return RunningServices::Find<PopupService>()->IsActiveAnyPopup(); });
    EXPECT_TRUE(piece.IsActive());
    game->Wait(3);
    EXPECT_EQ(Board().Tiles().size(), 4);
    CloseAll();
    game->Wait(3);
    EXPECT_EQ(Board().Tiles().size(), 3);
}

TEST_F(BoardsTest, TheNextBoardComesWhenTheLastSymbolIsCounted) {
    LevelData level = ReadLevelFile(
        R"({"boards": [{"icons": 1, "layers": [["oooooo"]]}, {"icons": 1, "layers": [["ooo"]]}]})");
    std::vector<TileData>& tiles = level.BoardsList[0].TilesList;
    tiles.pop_back();
    tiles[3].SpecialTileType = SpecialTileType::Yin;
    tiles[4].SpecialTileType = SpecialTileType::Yang;
    game->Begin(level);
    WaitForStart();
    Play("1 2 3 - 4 5");
    const SceneObject& board = game->View()._boardView->ContainerOf(0);
    game->WaitFor("the next board", [&] { return board.LocalPosition().x < 0; });
    EXPECT_EQ(board.GetBelow<YinYangCollectView>()->_counter->GetBelow<Label>()->Text(), "1 / 1");
}

TEST_F(BoardsTest, ABoxPutsNothingDownBehindAPopup) {
    Begin(R"("box": 3, "layers": [["X..o..o", "o......"]])");
    Touch(*Tile(4));
    auto* popups = RunningServices::Find<PopupService>();
    const int menu = popups->ShowNew<HamburgerMenuController>(PopupDisplayMode::Regular).Id();
    game->Wait(2);
    EXPECT_EQ(Tile(1)->GoodyBagTileDatas.size(), 3);
    popups->Close(menu);
    game->Wait(2);
    EXPECT_EQ(Tile(1)->GoodyBagTileDatas.size(), 2);
}

/// Its gift has gone with the old board.
TEST_F(BoardsTest, AnOfferThatWaitsBehindTheMenuEndsWithItsPlay) {
    OfferAdvertisements(true);
    for (const bool isBegunAnew : {false, true}) {
        Begin(R"("gift": 1, "layers": [["g......", "oooooo"], ["V......", ""]])");
        Play("2");
        auto* popups = RunningServices::Find<PopupService>();
        const int menu = popups->ShowNew<HamburgerMenuController>(PopupDisplayMode::Regular).Id();
        game->Wait(3);
        if (isBegunAnew) Feature().PlayCurrentLevel();
        popups->Close(menu);
        game->Wait(2);
        EXPECT_EQ(GiftOffer() != nullptr, !isBegunAnew);
    }
    OfferAdvertisements(false);
}

TEST_F(BoardsTest, ALevelThatIsOnlyLeftIsNotLost) {
    const struct {
        const char* steps;
        int losses;
    } cases[] = {{"1 2", 0}, {"1 2 3 4 5 6 7 - -", 1}};
    for (const auto& [steps, losses] : cases) {
        Begin(R"("layers": [["1234567", "1234567", "1234567"]])");
        const int before = game->Losses();
        Play(steps);
        Feature().Abandon();
        EXPECT_EQ(game->Losses() - before, losses) << steps;
    }
}

/// The last tiles may still be on their way when the time is up.
TEST(ClockTest, TheLastTileOnlyHasToBeTakenInTime) {
    TestPlay game("clock_test", GameType::DailyChallenge);
    const struct {
        const char* tiles;
        size_t taken;
        TestPlay::End end;
    } cases[] = {{"ooo", 3, TestPlay::End::Won},
                 {"ooo", 2, TestPlay::End::Lost},
                 {"bbb.B", 3, TestPlay::End::Won},     // the gong leaves by itself
                 {"TTT.ooo", 3, TestPlay::End::None},  // they bring more time
                 {"TTT.ooo", 2, TestPlay::End::Lost}};
    for (const auto& [board, taken, end] : cases) {
        LevelData level = ReadLevelFile(R"({"boards": [{"icons": 1, "seconds": 9, "layers": [[")" +
                                        std::string(board) + R"("]]}]})");
        level.Time = 5;
        game.Begin(level);
        game.WaitForStart();
        game.Wait(4.9f);
        const std::vector<TilePtr> tiles = game.View()._boardView->Current().Tiles();
        for (size_t i = 0; i < taken; ++i)
            game.Press(game.View()._boardView->ViewOf(*tiles[i]).Object().WorldPosition().XY());
        game.Wait(4);
        EXPECT_EQ(game.Ended(), end) << board << " " << taken;
    }
}

void TakeAll(TestPlay& game) {
    for (const TilePtr& tile : std::vector<TilePtr>(game.View()._boardView->Current().Tiles()))
        game.Press(game.View()._boardView->ViewOf(*tile).Object().WorldPosition().XY());
}

/// Presses the button, and gives what that has cost.
int64_t BuyTime(TestPlay& game) {
    const auto* inventory = RunningServices::Find<InventoryService>();
    const int64_t before = inventory->GetAmount(ItemType::Coins);
    game.Press(
        game.View()._timeBoostersGroup->GetBelow<TimeBoosterButtonView>()->Object().WorldPosition().XY());
    game.Wait(0.1f);
    return before - inventory->GetAmount(ItemType::Coins);
}

TEST(ClockTest, SellsTimeAsLongAsItRuns) {
    TestPlay game("clock_test", GameType::DailyChallenge);
    LevelData level = ReadLevelFile(
        R"({"boards": [{"icons": 1, "layers": [["ooo"]]}, {"icons": 1, "layers": [["ooo"]]}]})");
    level.Time = 5;
    game.Begin(level);
    game.WaitForStart();
    const int price = game.View()._timeBoostersGroup->GetBelow<TimeBoosterButtonView>()->_price;
    TakeAll(game);
    game.WaitFor("the board to be cleared", [&] { return !game.Controller()->IsLevelStarted(); });
    EXPECT_EQ(BuyTime(game), price) << "the next board slides in";
    EXPECT_EQ(BuyTime(game), 0) << "the second of two quick taps";
    game.Wait(0.3f);
    EXPECT_EQ(BuyTime(game), price);

    level.BoardsList.pop_back();
    game.Begin(level);
    game.WaitForStart();
    game.Wait(4.5f);
    TakeAll(game);
    game.WaitFor("the time to be up", [&] { return !game.View()._levelTimer->IsRunning(); });
    EXPECT_TRUE(game.Controller()->IsLevelStarted()) << "the last tiles are still on their way";
    EXPECT_EQ(BuyTime(game), 0);
}

}  // namespace
}  // namespace vantrel

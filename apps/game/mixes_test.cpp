#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "apps/game/test_play.h"
#include "engine/scene/rect_transform.h"
#include "framework/core/debugger.h"
#include "framework/core/result.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/popups/popup_service.h"
#include "game/level/levels/level_drawing.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/special/special_rules.h"
#include "tools/player/board_solver.h"

namespace vantrel {
namespace {

using enum SpecialTileType;

/// Boards that no designer would draw, with whatever kinds of tiles chance brings together.
class MixedBoard {
public:
    explicit MixedBoard(Random& chance) : _chance(chance) {
        _board.UniqueTiles = chance.Range(1, 8);
        AddThree(Undefined);
        AddThree(Undefined);
        const std::vector<SpecialTileType> offered = Offered();
        for (int kinds = chance.Range(1, 6); kinds > 0; --kinds) Add(chance.GetRandom(offered));
        for (int rest = chance.Range(0, 4); rest > 0; --rest) AddThree(Undefined);
        // What must lie open comes on top, and keys and gifts below.
        std::stable_partition(_board.TilesList.begin(), _board.TilesList.end(),
                              [](const TileData& tile) { return !KindOf(tile.SpecialTileType).MustLieOpen; });
        std::stable_partition(_board.TilesList.begin(), _board.TilesList.end(), [](const TileData& tile) {
            return tile.SpecialTileType == Key || tile.SpecialTileType == Gift;
        });
        for (size_t i = 0; i < _board.TilesList.size(); ++i) _board.TilesList[i].Id = static_cast<int>(i) + 1;
        if (chance.Range(0, 4) == 0) TieRope();
        if (chance.Range(0, 4) == 0) _board.GoldenTilesCount = 3 * chance.Range(1, 3);
        if (chance.Range(0, 6) == 0) _board.SwitchingTilesCount = chance.Range(2, 5);
        RecalculateLayers(_board);
    }

    const SingleBoard& Board() const { return _board; }

private:
    static std::vector<SpecialTileType> Offered() {
        std::vector<SpecialTileType> kinds;
        for (const TileKind& kind : TileKinds()) {
            if (kind.IsOffered && kind.Type != Puzzle && kind.Type != Yang) kinds.push_back(kind.Type);
        }
        return kinds;
    }

    TileData& AddOne(SpecialTileType kind) {
        TileData& tile = _board.TilesList.emplace_back(MakeTile(kind));
        tile.Position = {_chance.Range(-7, 8 - tile.TileSize.x), _chance.Range(-7, 8 - tile.TileSize.y)};
        if (kind == Lock || kind == Key) tile.SpecialTileVariation = 1;
        if (kind == Jumping) tile.Revealed = _chance.Range(0, 2) == 0;
        if (kind == TickingBomb) tile.SpecialTileVariation = _chance.Range(5, 40);
        if (kind == TickerBlockClock) tile.SpecialTileVariation = _chance.Range(1, 5);
        if (kind == Undefined && _chance.Range(0, 12) == 0) {
            tile.SpecialEffects = {SpecialTileEffect::Chain};
            tile.BambooLockLevel = _chance.Range(1, 3);
        }
        if (kind == Reward) tile.IconIndex = 1;
        return tile;
    }
    void AddThree(SpecialTileType kind) {
        if (KindOf(kind).CanBeStacked() && _chance.Range(0, 8) == 0) {
            TileData& pile = AddOne(kind);
            pile.SpecialEffects.clear();
            pile.Stacked = true;
            pile.StackSize = 3;
            return;
        }
        for (int i = 0; i < 3; ++i) AddOne(kind);
    }
    static bool ComesInThrees(SpecialTileType kind) {
        return KindOf(kind).HasIcon || KindOf(kind).MatchesByKind || kind == Big || kind == Reward;
    }
    void Add(SpecialTileType kind) {
        ComesInThrees(kind) ? AddThree(kind) : void(AddOne(kind));
        if (KindOf(kind).Content != TileContent::None) Fill(_board.TilesList.back());
        AddPartners(kind);
    }
    void Fill(TileData& container) {
        std::vector<SpecialTileType> kinds = Offered();
        std::erase_if(kinds, [](SpecialTileType kind) { return !KindOf(kind).FitsInside(); });
        const SpecialTileType inside = _chance.Range(0, 3) == 0 ? Undefined : _chance.GetRandom(kinds);
        const int count = ComesInThrees(inside) ? 3 : 1;
        container.GoodyBagTiles = {{inside, count, inside == Lock || inside == Key ? 1 : 0}};
        if (count == 1) container.GoodyBagTiles.push_back({Undefined, 3, 0});
        if (inside == Key) AddOne(Lock);
        AddPartners(inside);
    }
    void AddPartners(SpecialTileType kind) {
        if (kind == Barrier) AddThree(Bomb);
        if (kind == Frozen) AddThree(Fire);
        if (kind == Lock) AddOne(Key);
        if (kind == Yin) AddOne(Yang);
        if (kind == TickerBlockClock) {
            const Vec2i lantern = _board.TilesList.back().Position;
            AddOne(TickerBlock).Position = lantern + Vec2i{2, 0};
        }
    }
    /// Ties the last two tiles together, whatever they are.
    void TieRope() {
        const size_t count = _board.TilesList.size();
        TileData &a = _board.TilesList[count - 1], &b = _board.TilesList[count - 2];
        a.Connections = {b.Id};
        b.Connections = {a.Id};
    }

    Random& _chance;
    SingleBoard _board;
};

LevelData MixLevel(Random& chance) {
    while (true) {
        LevelData level;
        level.BoardsList = {MixedBoard(chance).Board(), MixedBoard(chance).Board()};
        if (level.Validate().Success()) return level;
    }
}

/// Plays one level after another, faster than the game has time for, with all power-ups.
class QuickPlayer {
public:
    using End = TestPlay::End;

    QuickPlayer(TestPlay& game, uint64_t seed) : _game(game), _chance(seed) {}

    End Play(const LevelData& level) {
        constexpr int longest = 60 * 150, bravest = 12;
        _game.Begin(level);
        for (int frame = 0, continues = 0; frame < longest; ++frame) {
            const End end = _game.Ended();
            if (end == End::Won || (end == End::Lost && continues == bravest)) return end;
            if (end == End::Lost) {
                ++continues;
                _game.Continue();
            }
            auto* popups = RunningServices::Find<PopupService>();
            if (popups->IsActiveAnyPopup() && frame % 30 == 0) popups->CloseCurrent();
            if (!popups->IsActiveAnyPopup() && _chance.Range(0, 5) == 0) Touch();
            _game.Frame();
        }
        return End::None;
    }

    /// Tells what has kept a play from ending.
    std::string State() const {
        GameplayView& view = _game.View();
        std::string state = _game.Controller()->IsLevelStarted() ? ", waiting" : ", busy";
        const auto list = [&](const char* where, const std::vector<TilePtr>& tiles) {
            state += std::string("; ") + where;
            for (const TilePtr& tile : tiles)
                state += std::string(" ") + KindOf(tile->SpecialTileType).Name + ":" +
                         std::to_string(tile->TileType) + "/" + std::to_string(static_cast<int>(tile->State));
        };
        for (const TilePtr& tile : view._boardView->Current().GetExposedOnly()) {
            const SceneObject* cover =
                _game.Game().input.CoverOf(_game.Game().scene, view._boardView->ViewOf(*tile).Object());
            if (cover) state += ", " + cover->Name() + " covers " + std::to_string(tile->Id);
        }
        list("on the board", view._boardView->Current().Tiles());
        list("in the rack", view._matchController->Rules().Tiles());
        return state;
    }

private:
    /// Makes a sensible move most of the time, so that boards come to their end.
    void Touch() {
        GameplayView* view = _game.Controller() ? _game.Controller()->View() : nullptr;
        if (!view || view->_boardView->BoardsCount() == 0) return;
        if (_chance.Range(0, 12) == 0) {
            const auto powerUps = view->Object().GetAllBelow<PowerUpButtonView>();
            return _game.Press(_chance.GetRandom(powerUps)->Object().Rect()->WorldCenter());
        }
        std::vector<TilePtr> open = view->_boardView->Current().GetExposedOnly();
        if (open.empty()) return;
        const Rack& rack = view->_matchController->Rules();
        std::vector<TilePtr> held = rack.Tiles(), wanted = open;
        std::erase_if(held, [](const TilePtr& tile) { return tile->State >= TileItemState::ThreeMatched; });
        std::erase_if(wanted, [](const TilePtr& tile) { return !CanBeTaken(*tile); });
        TilePtr tile = _chance.GetRandom(open);
        if (!wanted.empty() && _chance.Range(0, 6) > 0) tile = ChooseTile(wanted, held, rack.SlotsCount());
        if (tile) _game.Press(view->_boardView->ViewOf(*tile).Object().WorldPosition().XY());
    }

    TestPlay& _game;
    Random _chance;
};

int NumberFrom(const char* variable, int usual) {
    const char* wanted = std::getenv(variable);
    return wanted ? std::atoi(wanted) : usual;
}

/// Every level is won or lost in the end, whatever tiles lie together, in each kind of play, and however
/// quickly somebody plays. Nobody has to be freed from a board without any move. `MIXES=5000` plays more
/// levels, and `MIXES=1 FIRST_MIX=1758` one again: each has a seed of its own.
TEST(MixesTest, EveryPlayComesToAnEnd) {
    const int plays = NumberFrom("MIXES", 102), start = NumberFrom("FIRST_MIX", 1), kinds = 6;
    int won = 0;
    for (int first = start; first < start + std::min(plays, kinds); ++first) {
        TestPlay game("mixes_test" + std::to_string(start), static_cast<GameType>(first % kinds));
        std::string found;
        const auto errors = Debugger::OnErrorReceived.Add(
            [&](std::string_view message, std::string_view details, std::string_view) {
                if (message.find("deadlock") != std::string_view::npos) found += std::string(details) + "\n";
            });
        for (int play = first; play < start + plays; play += kinds) {
            RunningServices::Find<ABTestingService>()->InitFlags(
                {{"reveal_on_tap", play % 2 == 0}, {"connected_exposed", play % 4 < 2}});
            const auto seed = static_cast<uint64_t>(play);
            Random mix(seed);
            const LevelData level = MixLevel(mix);
            game.Game().random = Random(seed);
            QuickPlayer player(game, seed);
            found.clear();
            const auto end = player.Play(level);
            won += end == QuickPlayer::End::Won ? 1 : 0;
            EXPECT_NE(end, QuickPlayer::End::None) << "play " << play << player.State() << "\n"
                                                   << WriteLevelFile(level);
            EXPECT_EQ(found, "") << "play " << play << "\n" << WriteLevelFile(level);
        }
    }
    std::printf("%d of %d won\n", won, plays);
    EXPECT_GE(won, plays / 2);
}

}  // namespace
}  // namespace vantrel

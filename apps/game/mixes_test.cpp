#include <gtest/gtest.h>

#include <cstdlib>
#include <set>

#include "apps/game/session.h"
#include "apps/player/board_solver.h"
#include "engine/base/log.h"
#include "engine/net/udp.h"
#include "engine/runtime/runtime.h"
#include "engine/scene/rect_transform.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/level/builder/level_builder_feature.h"
#include "game/level/levels/level_drawing.h"
#include "game/level/play/game_mode.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/power_ups_feature.h"
#include "game/level/special/special_rules.h"

namespace vantrel {
namespace {

namespace fs = std::filesystem;
using enum SpecialTileType;

constexpr double FrameTime = 1.0 / 60;

/// Boards that no designer would draw, with whatever kinds of tiles chance brings together.
class MixedBoard {
public:
    explicit MixedBoard(Random& chance) : _chance(chance) {
        _board.UniqueTiles = chance.Range(1, 8);
        AddThree(Undefined);
        AddThree(Undefined);
        const std::vector<SpecialTileType> offered = Offered();
        for (int kinds = chance.Range(1, 6); kinds > 0; --kinds) Add(chance.OneOf(offered));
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
        if (KindOf(kind).Content != TileContent::None) {
            const std::vector choice{Undefined, Undefined, Flipped, PiaP, Jumping,
                                     Hammer,    Water,     Frozen,  Time};
            const SpecialTileType inside = _chance.OneOf(choice);
            tile.GoodyBagTiles = {{inside, 3, 0}};
        }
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
    void Add(SpecialTileType kind) {
        const TileKind& about = KindOf(kind);
        about.HasIcon || about.MatchesByKind || kind == Big || kind == Reward ? AddThree(kind)
                                                                              : void(AddOne(kind));
        if (kind == Barrier) AddThree(Bomb);
        if (kind == Frozen) AddThree(Fire);
        if (kind == Lock) AddOne(Key);
        if (kind == Yin) AddOne(Yang);
        if (kind == TickerBlockClock) {
            const Vec2i lantern = _board.TilesList.back().Position;
            AddOne(TickerBlock).Position = lantern + Vec2i{2, 0};
        }
    }
    /// Whatever it is.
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
        level.BoardsList = {MixedBoard(chance).Board()};
        if (level.Validate().Success()) return level;
    }
}

/// Plays one level after another in the game itself, faster than it has time for, with all helps.
class QuickPlayer : public IGameMode {
public:
    QuickPlayer(Runtime& runtime, uint64_t seed) : _runtime(runtime), _chance(seed) {}

    void LoadLevel(LevelLoaded onLoaded) override { onLoaded(&_level); }
    std::string Title() const override { return "Test play"; }
    bool IsTest() const override { return true; }
    std::function<void()> OnWon() override {
        return [this] { _end = End::Won; };
    }
    void OnLost(size_t, bool) override { _end = End::Lost; }

    enum class End { None, Won, Lost };

    void SignIn() {
        auto& features = *RunningServices::Find<FeatureResolver>();
        _gameplay = features.Resolve<GameplayFeature>();
        for (int frame = 0; frame < 60 * 60; ++frame) {
            if (_gameplay->Controller() && _gameplay->Controller()->IsLevelStarted()) break;
            Frame();
        }
        _gameplay->SetMode(GameType::Default, this);
        features.Resolve<PowerUpsFeature>()->SetPowerUpUnlocked(ItemType::JokerPowerUp);
    }

    End Play(const LevelData& level) {
        constexpr int longest = 60 * 150, bravest = 12;
        _level = level;
        _end = End::None;
        _gameplay->PlayCurrentLevel();
        for (int frame = 0, continues = 0; frame < longest; ++frame) {
            if (_end == End::Won || (_end == End::Lost && continues == bravest)) return _end;
            if (_end == End::Lost) {
                ++continues;
                _end = End::None;
                _gameplay->ContinuePlay();
            }
            auto* popups = RunningServices::Find<PopupService>();
            if (popups->IsActiveAnyPopup() && frame % 30 == 0) popups->CloseCurrent();
            if (!popups->IsActiveAnyPopup() && _chance.Range(0, 5) == 0) Touch();
            Frame();
        }
        return End::None;
    }

    /// For whoever looks for what has kept a play from ending.
    std::string State() const {
        GameplayView& view = *_gameplay->Controller()->View();
        std::string state = _gameplay->Controller()->IsLevelStarted() ? ", waiting" : ", busy";
        const auto list = [&](const char* where, const std::vector<TilePtr>& tiles) {
            state += std::string("; ") + where;
            for (const TilePtr& tile : tiles)
                state += std::string(" ") + KindOf(tile->SpecialTileType).Name + ":" +
                         std::to_string(tile->TileType) + "/" + std::to_string(static_cast<int>(tile->State));
        };
        for (const TilePtr& tile : view._board->Current().GetExposedOnly()) {
            const SceneObject* cover =
                _runtime.input.CoverOf(_runtime.scene, view._board->ViewOf(*tile).Object());
            if (cover) state += ", " + cover->Name() + " covers " + std::to_string(tile->Id);
        }
        list("on the board", view._board->Current().Tiles());
        list("in the rack", view._rack->Rules().Tiles());
        return state;
    }

private:
    void Frame() {
        while (_runtime.http.IsBusy() || UdpQuery::IsAnyOpen()) {
            _runtime.http.Wait(5);
            _runtime.http.Poll();
        }
        _runtime.Step(FrameTime, FrameTime);
    }

    void Press(Vec2 place) {
        _runtime.input.PointerDown(_runtime.scene, place);
        _runtime.input.PointerUp(_runtime.scene, place);
    }

    /// Mostly with sense, so that boards come to their ends.
    void Touch() {
        GameplayView* view = _gameplay->Controller() ? _gameplay->Controller()->View() : nullptr;
        if (!view || view->_board->BoardsCount() == 0) return;
        if (_chance.Range(0, 12) == 0) {
            const auto helps = view->Object().GetAllBelow<PowerUpButtonView>();
            return Press(_chance.OneOf(helps)->Object().Rect()->WorldCenter());
        }
        std::vector<TilePtr> open = view->_board->Current().GetExposedOnly();
        if (open.empty()) return;
        const Rack& rack = view->_rack->Rules();
        std::vector<TilePtr> held = rack.Tiles(), wanted = open;
        std::erase_if(held, [](const TilePtr& tile) { return tile->State >= TileItemState::ThreeMatched; });
        std::erase_if(wanted, [](const TilePtr& tile) { return !CanBeTaken(*tile); });
        TilePtr tile = _chance.OneOf(open);
        if (!wanted.empty() && _chance.Range(0, 6) > 0) tile = ChooseTile(wanted, held, rack.SlotsCount());
        if (tile) Press(view->_board->ViewOf(*tile).Object().WorldPosition().XY());
    }

    Runtime& _runtime;
    Random _chance;
    GameplayFeature* _gameplay = nullptr;
    LevelData _level;
    End _end = End::None;
};

/// Whatever lies together, and however quickly somebody plays: each level is won or lost in the end.
TEST(MixesTest, EveryPlayComesToAnEnd) {
    const char* wanted = std::getenv("MIXES");
    const int plays = wanted ? std::atoi(wanted) : 100;
    const char* first = std::getenv("FIRST_MIX");
    const int start = first ? std::atoi(first) : 1;
    Options options;
    options.data = fs::absolute("mixes_test");
    fs::remove_all(options.data);
    SetConsole(ConsoleLog::Nothing);
    Runtime runtime(
        {.data = options.data, .content = ContentFolder(), .seed = 1, .isVisible = false, .isStepped = true});
    VantrelClient::AddComponents(runtime);
    Random chance(1);
    QuickPlayer player(runtime, 1);  // the game asks it until the session has ended
    const Session session(runtime, options, [&](Client& client) {
        client.Services().Resolve<FeatureResolver>()->Resolve<LevelBuilderFeature>()->SetTestLevel(
            MixLevel(chance), GameType::Default);
    });
    player.SignIn();

    int won = 0, deadEnds = 0;
    std::string last;
    SetLogListener([&](const LogLine& line) {
        if (line.message.find("nothing could be taken") == std::string_view::npos) return;
        ++deadEnds;
        last = std::string(line.message) + " " + std::string(line.metaData);
    });
    for (int play = start; play < start + plays; ++play) {
        Random mix(static_cast<uint64_t>(play));
        const LevelData level = MixLevel(mix);
        const int before = deadEnds;
        const auto end = player.Play(level);
        won += end == QuickPlayer::End::Won ? 1 : 0;
        EXPECT_NE(end, QuickPlayer::End::None) << "play " << play << player.State() << "\n"
                                               << WriteLevelFile(level);
        if (deadEnds > before && wanted)
            std::printf("play %d: %s\n%s\n", play, last.c_str(), WriteLevelFile(level).c_str());
    }
    SetLogListener({});
    std::printf("%d of %d won, %d dead ends\n", won, plays, deadEnds);
    EXPECT_GT(won, plays / 2);
}

}  // namespace
}  // namespace vantrel

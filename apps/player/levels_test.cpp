#include <gtest/gtest.h>

#include <cstdio>
#include <future>

#include "apps/player/board_solver.h"
#include "engine/base/random.h"
#include "engine/bundles/assets.h"
#include "engine/records/json.h"
#include "framework/core/result.h"
#include "game/level/deal/tiles_generator.h"
#include "game/level/levels/tile_board.h"
#include "game/level/match/joker_rules.h"
#include "game/level/special/container_rules.h"
#include "game/level/special/move_rules.h"
#include "game/level/special/special_rules.h"

namespace vantrel {
namespace {

constexpr int Deals = 200, PlayedDeals = 50;

/// How many of the played deals somebody should win who sees only what lies open.
int FewestWins(int number, bool isHard) {
    if (number <= 2) return PlayedDeals;
    const int percent = number <= 10 ? 95 : isHard ? 40 : 70;
    return PlayedDeals * percent / 100;
}

/// What special tiles do without a touch, or without harm: they turn over, keys open locks, and bags and
/// boxes give away what they hold.
void LetThemAct(TileBoard& board, Random& random) {
    for (bool isBusy = true; isBusy;) {
        isBusy = false;
        for (const TilePtr& tile : std::vector<TilePtr>(board.Tiles())) {
            if (CanTurnOver(*tile)) tile->BecomePlain();
            if (tile->SpecialTileType == SpecialTileType::Gift && tile->State == TileItemState::Exposed)
                board.Remove(*tile);
            const TilePtr lock = ChooseLock(board, *tile, random);
            if (lock) {
                board.Remove(*tile);
                board.Remove(*lock);
            } else if (CanOpenBag(*tile)) {
                UnpackBag(board, tile, random);
            } else if (tile->SpecialTileType == SpecialTileType::MagicBox &&
                       tile->GoodyBagTileDatas.empty()) {
                board.Remove(*tile);
            } else if (!ReleaseTile(board, *tile, random)) {
                continue;
            }
            board.RecalculateExposed();
            isBusy = true;
        }
    }
}

/// Somebody who knows the rules but not what lies below.
class PlayerByEye {
public:
    PlayerByEye(const GameplayBoard& board, Random& random) : _tiles(board), _random(random) {
        _rack.Prepare(Rack::MaxMatchingSlots);
        for (int stones = CountStones(_tiles); stones > 0; --stones) _rack.LockSlot();
        ProcessJumpingTiles(_tiles, CanTakeOne() ? std::vector<TilePtr>() : _tiles.GetExposedOnly());
    }

    /// True for a win.
    bool Play() {
        while (!(_tiles.OnlyJokersLeft() && _rack.OnlyJokersLeft())) {
            LetThemAct(_tiles, _random);
            std::vector<TilePtr> waiting{ChooseTile(Takeable(), _rack.Tiles(), _rack.SlotsCount())};
            if (!waiting[0]) return false;
            while (const TilePtr tile = TakeNextConnected(waiting, _rack.Tiles())) {
                const std::vector<TilePtr> connected = _tiles.FindConnected(*tile);
                if (!_rack.HasAvailableSlots(true) || !Take(tile)) return false;
                for (const TilePtr& tied : connected) {
                    if (!tied->IsHeld() && std::find(waiting.begin(), waiting.end(), tied) == waiting.end())
                        waiting.push_back(tied);
                }
            }
        }
        return true;
    }

private:
    std::vector<TilePtr> Takeable() const {
        std::vector<TilePtr> open = _tiles.GetExposedOnly();
        std::erase_if(open, [](const TilePtr& tile) { return !CanBeTaken(*tile); });
        return open;
    }
    bool CanTakeOne() const { return !Takeable().empty(); }

    /// False when that has lost the game.
    bool Take(const TilePtr& tile) {
        std::vector<TilePtr> open = _tiles.GetExposedOnly();
        std::erase(open, tile);
        _tiles.Remove(*tile);
        _tiles.RecalculateExposed();
        ProcessChains(_tiles, *tile);
        ProcessJumpingTiles(_tiles, open);
        for (const TilePtr& ticking : ProcessTickingTiles(open)) {
            if (ticking->TickingBombTaps == 0) return false;
        }
        for (const auto& night : FindTickerGroups(_tiles)) {
            if (--night[0]->SpecialTileVariation > 0) continue;
            for (const TilePtr& gone : night) _tiles.Remove(*gone);
            _tiles.RecalculateExposed();
        }
        ProcessEscalators(_tiles, *tile);
        ProcessSwitchingTiles(_tiles);
        _rack.Add(tile);
        tile->State = TileItemState::Matching;
        RevealJokers();
        for (const auto& triple : _rack.TakeTriples()) Match(triple);
        for (const auto& pair : _rack.TakeYinYangPairs())
            pair[0]->State = pair[1]->State = TileItemState::Destroying;
        _rack.RemoveDestroyed();
        return !_rack.IsLost();
    }

    void RevealJokers() {
        for (const TilePtr& joker : _rack.Tiles()) {
            if (joker->IsPlain() || joker->SpecialTileType != SpecialTileType::Joker) continue;
            if (joker->TileType == 0 || _rack.Tiles().size() < 2) continue;
            joker->BecomePlain();
            if (const TilePtr gone = TakeDuplicate(_tiles, joker->TileType, _random)) {
                _tiles.RecalculateExposed();
                ProcessChains(_tiles, *gone);
            }
        }
    }

    void Match(const std::array<TilePtr, 3>& triple) {
        for (const TilePtr& matched : triple) matched->State = TileItemState::Destroying;
        const SpecialTileType kind = triple[0]->SpecialTileType;
        for (const TilePtr& curtain : std::vector<TilePtr>(_tiles.Tiles())) {
            if (!triple[0]->IsPlain() || !ShowsIcon(*curtain, triple[0]->TileType)) continue;
            RollUp(*curtain, triple[0]->TileType);
            if (curtain->CurtainIconIndices.empty()) _tiles.Remove(*curtain);
        }
        if (kind == SpecialTileType::Fire) {
            for (const TilePtr& frozen : FindFrozen(_tiles))
                RemoveLockedEffect(*frozen, SpecialTileEffect::Frozen);
        }
        if (kind == SpecialTileType::Bomb) {
            for (const TilePtr& barrier : FindBarriers(_tiles)) _tiles.Remove(*barrier);
        }
        if (kind == SpecialTileType::Hammer) _rack.UnlockSlot();
        _tiles.RecalculateExposed();
    }

    TileBoard _tiles;
    Rack _rack;
    Random& _random;
};

bool IsHalf(const GameplayTileData& tile) {
    return tile.SpecialTileType == SpecialTileType::Yin || tile.SpecialTileType == SpecialTileType::Yang;
}

struct Outcome {
    int won = 0, expected = 0;
    std::string faults;
};

Outcome TryLevel(int number, const std::string& text, const GameplayTileIconsConfig& icons) {
    Outcome outcome;
    LevelData level;
    if (!TryParseLevelData(text, level) || level.BoardsList.empty()) return {.faults = "cannot be read"};
    if (const Result rules = level.Validate(); rules.Failed()) return {.faults = rules.ToString()};
    outcome.expected = FewestWins(number, level.IsHardLevel);
    for (uint64_t seed = 1; seed <= Deals; ++seed) {
        Random random(seed * 1000 + static_cast<uint64_t>(number));
        GameplayLevel play(level, random);
        RandomTilesGenerator generator(icons, random);
        // While symbols are collected, every level has some.
        if (seed % 2 == 0) generator.TryGenerateYinYangTiles(play, {{18, 3}, {72, 6}});
        generator.GenerateTilesForLevel(play, {.SceneId = number > 20 ? 2 : 1});
        bool isWon = true;
        for (const GameplayBoard& board : play.BoardsList) {
            std::map<TileType, int> counts;
            for (const TilePtr& tile : board.TilesList) {
                if (IsHalf(*tile)) tile->TileType = 0;  // it has turned by the time that it can be taken
                if (tile->IsPlain() || tile->TileType != 0) ++counts[tile->TileType];
                for (const TilePtr& held : tile->GoodyBagTileDatas) ++counts[held->TileType];
            }
            for (const auto& [type, count] : counts) {
                if (type == 0 || count % 3 != 0)
                    outcome.faults +=
                        " icon " + std::to_string(type) + " is there " + std::to_string(count) + " times;";
            }
            if (seed > PlayedDeals) continue;
            TileBoard layout(board);  // gives the layers
            bool isSolved = !CanSolve(board.TilesList);
            for (const size_t width : {10u, 80u, 600u})
                isSolved = isSolved || SolveBoard(board.TilesList, {}, Rack::MaxMatchingSlots, width);
            if (!isSolved) outcome.faults += " no way through deal " + std::to_string(seed) + ";";
            isWon = isWon && PlayerByEye(board, random).Play();
        }
        outcome.won += isWon && seed <= PlayedDeals ? 1 : 0;
    }
    return outcome;
}

/// Every level keeps the rules for drawing levels and can be won whatever the deal, the first ones by
/// anybody.
TEST(LevelsTest, CanBeWon) {
    Assets assets;
    ASSERT_TRUE(assets.Open("packed/resources"));
    for (const auto& file : std::filesystem::directory_iterator("packed/EmbeddedAssetBundles")) {
        const bool hasLevels = file.path().filename().string().starts_with("levels");
        ASSERT_TRUE(!hasLevels || assets.Open(file.path()));
    }
    GameplayTileIconsConfig icons;
    ASSERT_TRUE(FromJson(*assets.FindData("config", "TileIconsConfig"), icons));
    icons.Initialize();

    const std::string prefix = "lvl_";
    constexpr int advanced = 21;  // whoever plays levels beside the main road
    std::map<std::pair<int, std::string>, std::future<Outcome>> outcomes;
    for (const std::string& name : assets.Names("levels")) {
        const int number = name.starts_with(prefix) ? std::stoi(name.substr(prefix.size())) : advanced;
        outcomes[{number, name}] = std::async(std::launch::async, TryLevel, number,
                                              *assets.FindData("levels", name), std::cref(icons));
    }
    ASSERT_FALSE(outcomes.empty());
    for (auto& [level, pending] : outcomes) {
        const Outcome outcome = pending.get();
        const std::string& name = level.second;
        EXPECT_EQ(outcome.faults, "") << name;
        std::printf("%s: %d of %d deals won by eye\n", name.c_str(), outcome.won, PlayedDeals);
        EXPECT_GE(outcome.won, outcome.expected) << name;
    }
}

}  // namespace
}  // namespace vantrel

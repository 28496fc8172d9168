#include <gtest/gtest.h>

#include <cstdio>
#include <future>

#include "apps/player/board_solver.h"
#include "engine/base/random.h"
#include "engine/bundles/assets.h"
#include "engine/records/json.h"
#include "framework/core/result.h"
#include "game/deal/tiles_generator.h"
#include "game/levels/tile_board.h"
#include "game/special/special_rules.h"

namespace vantrel {
namespace {

constexpr int Levels = 60, Deals = 200, PlayedDeals = 50;

/// How many of the played deals somebody should win who sees only what lies open.
int FewestWins(int number, bool isHard) {
    if (number <= 2) return PlayedDeals;
    const int percent = number <= 10 ? 95 : isHard ? 40 : 70;
    return PlayedDeals * percent / 100;
}

/// What special tiles do without a touch: they turn over, and keys open locks.
void LetThemAct(TileBoard& board, Random& random) {
    for (bool isBusy = true; isBusy;) {
        isBusy = false;
        for (const TilePtr& tile : std::vector<TilePtr>(board.Tiles())) {
            if (CanTurnOver(*tile)) TurnOver(*tile);
            const TilePtr lock = ChooseLock(board, *tile, random);
            if (!lock) continue;
            board.Remove(*tile);
            board.Remove(*lock);
            board.RecalculateExposed();
            isBusy = true;
        }
    }
}

/// Plays as somebody who knows the rules but not what lies below. True for a win.
bool PlayByEye(const GameplayBoard& board, Random& random) {
    TileBoard tiles(board);
    Rack rack;
    rack.Prepare(Rack::MaxMatchingSlots);
    while (!tiles.IsEmpty()) {
        LetThemAct(tiles, random);
        std::vector<TilePtr> open = tiles.GetExposedOnly();
        std::erase_if(open, [](const TilePtr& candidate) { return !CanBeTaken(*candidate); });
        const TilePtr tile = ChooseTile(open, rack.Tiles(), rack.SlotsCount());
        if (!tile) return false;
        tiles.Remove(*tile);
        tiles.RecalculateExposed();
        ProcessChains(tiles, *tile);
        rack.Add(tile);
        tile->State = TileItemState::Matching;
        for (const auto& triple : rack.TakeTriples()) {
            for (const TilePtr& matched : triple) matched->State = TileItemState::Destroying;
            for (const TilePtr& curtain : std::vector<TilePtr>(tiles.Tiles())) {
                if (!triple[0]->IsPlain() || !ShowsIcon(*curtain, triple[0]->TileType)) continue;
                RollUp(*curtain, triple[0]->TileType);
                if (curtain->CurtainIconIndices.empty()) tiles.Remove(*curtain);
                tiles.RecalculateExposed();
            }
            if (triple[0]->SpecialTileType != SpecialTileType::Fire) continue;
            for (const TilePtr& frozen : FindFrozen(tiles))
                RemoveLockedEffect(*frozen, SpecialTileEffect::Frozen);
        }
        rack.RemoveDestroyed();
        if (rack.IsLost()) return false;
    }
    return rack.Tiles().empty();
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
        RandomTilesGenerator(icons, random).GenerateTilesForLevel(play, {.SceneId = number > 20 ? 2 : 1});
        bool isWon = true;
        for (const GameplayBoard& board : play.BoardsList) {
            std::map<TileType, int> counts;
            bool isPlain = true;
            for (const TilePtr& tile : board.TilesList) {
                isPlain = isPlain && tile->IsPlain() && !HasLockedEffect(*tile);
                const bool hasIcon = tile->IsPlain() || tile->SpecialTileType == SpecialTileType::Flipped;
                if (hasIcon) ++counts[tile->TileType];
            }
            for (const auto& [type, count] : counts) {
                if (type == 0 || count % 3 != 0)
                    outcome.faults +=
                        " icon " + std::to_string(type) + " is there " + std::to_string(count) + " times;";
            }
            if (seed > PlayedDeals) continue;
            TileBoard layout(board);   // gives the layers
            bool isSolved = !isPlain;  // these are for players who see only what lies open
            for (const size_t width : {10u, 80u, 600u})
                isSolved = isSolved || SolveBoard(board.TilesList, {}, Rack::MaxMatchingSlots, width);
            if (!isSolved) outcome.faults += " no way through deal " + std::to_string(seed) + ";";
            isWon = isWon && PlayByEye(board, random);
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

    std::vector<std::future<Outcome>> outcomes;
    for (int number = 1; number <= Levels; ++number) {
        const std::string* text = assets.FindData("levels", "lvl_" + std::to_string(number));
        ASSERT_TRUE(text) << number;
        outcomes.push_back(std::async(std::launch::async, TryLevel, number, *text, std::cref(icons)));
    }
    for (int number = 1; number <= Levels; ++number) {
        const Outcome outcome = outcomes[static_cast<size_t>(number) - 1].get();
        EXPECT_EQ(outcome.faults, "") << "level " << number;
        std::printf("level %d: %d of %d deals won by eye\n", number, outcome.won, PlayedDeals);
        EXPECT_GE(outcome.won, outcome.expected) << "level " << number;
    }
}

}  // namespace
}  // namespace vantrel

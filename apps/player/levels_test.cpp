#include <gtest/gtest.h>

#include <cstdio>
#include <future>

#include "apps/player/board_solver.h"
#include "engine/base/random.h"
#include "engine/bundles/assets.h"
#include "engine/records/json.h"
#include "game/deal/tiles_generator.h"
#include "game/levels/tile_board.h"

namespace vantrel {
namespace {

constexpr int Levels = 30, Deals = 50;

/// Plays as somebody who knows the rules but not what lies below. True for a win.
bool PlayByEye(const GameplayBoard& board) {
    TileBoard tiles(board);
    Rack rack;
    rack.Prepare(Rack::MaxMatchingSlots);
    while (!tiles.IsEmpty()) {
        const TilePtr tile = ChooseTile(tiles.GetExposedOnly(), rack.Tiles(), rack.SlotsCount());
        if (!tile) return false;
        tiles.Remove(*tile);
        tiles.RecalculateExposed();
        rack.Add(tile);
        tile->State = TileItemState::Matching;
        for (const auto& triple : rack.TakeTriples()) {
            for (const TilePtr& matched : triple) matched->State = TileItemState::Destroying;
        }
        rack.RemoveDestroyed();
        if (rack.IsLost()) return false;
    }
    return rack.Tiles().empty();
}

struct Outcome {
    int won = 0;
    std::string faults;
};

Outcome TryLevel(int number, const std::string& text, const GameplayTileIconsConfig& icons) {
    Outcome outcome;
    LevelData level;
    if (!TryParseLevelData(text, level) || level.BoardsList.empty()) return {0, "cannot be read"};
    for (uint64_t seed = 1; seed <= Deals; ++seed) {
        Random random(seed * 1000 + static_cast<uint64_t>(number));
        GameplayLevel play(level, random);
        RandomTilesGenerator(icons, random).GenerateTilesForLevel(play, {.SceneId = number > 20 ? 2 : 1});
        bool isWon = true;
        for (const GameplayBoard& board : play.BoardsList) {
            std::map<TileType, int> counts;
            for (const TilePtr& tile : board.TilesList) ++counts[tile->TileType];
            for (const auto& [type, count] : counts) {
                if (type == 0 || count % 3 != 0) outcome.faults += " icon " + std::to_string(type) + " is there " + std::to_string(count) + " times;";
            }
            TileBoard layout(board);  // gives the layers
            bool isSolved = false;
            for (const size_t width : {10u, 80u, 600u}) isSolved = isSolved || SolveBoard(board.TilesList, {}, Rack::MaxMatchingSlots, width);
            if (!isSolved) outcome.faults += " no way through deal " + std::to_string(seed) + ";";
            isWon = isWon && PlayByEye(board);
        }
        outcome.won += isWon ? 1 : 0;
    }
    return outcome;
}

/// Every level can be won whatever the deal, and the first ones by anybody.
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
        std::printf("level %d: %d of %d deals won by eye\n", number, outcome.won, Deals);
        EXPECT_TRUE(number > 2 || outcome.won == Deals) << "level " << number;
    }
}

}  // namespace
}  // namespace vantrel

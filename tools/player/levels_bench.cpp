/*
 * Times three steps of preparing a level: parsing its JSON, dealing icons onto its tiles and
 * working out which tiles are covered. The input is a generated stack, so results do not move with
 * the shipped levels. Dealing alone needs the packed content, found relative to the working
 * directory.
 */
#include <benchmark/benchmark.h>

#include "engine/base/random.h"
#include "engine/bundles/assets.h"
#include "engine/records/json.h"
#include "game/level/deal/tiles_generator.h"
#include "game/level/levels/tile_board.h"

namespace vantrel {
namespace {

/// Layers of eight tiles by five, each shifted by half a tile.
LevelData StackedLevel(int tiles) {
    LevelData level;
    SingleBoard& board = level.BoardsList.emplace_back();
    board.UniqueTiles = 12;
    for (int i = 0; i < tiles; ++i) {
        // Tile 45 is in layer 1 at place 5, so it lands at x = 5 * 2 + 1 = 11, y = 0 + 1 = 1;
        // columns are two units apart, hence the half-tile shift.
        const int layer = i / 40, place = i % 40;
        TileData& tile = board.TilesList.emplace_back();
        tile.Id = i + 1;
        tile.Layer = layer + 1;
        tile.Position = {place % 8 * 2 + layer % 2, place / 8 * 2 + layer % 2};
    }
    return level;
}

void ReadLevel(benchmark::State& state) {
    const std::string text = ToJson(StackedLevel(120));
    for (auto _ : state) {
        LevelData level;
        benchmark::DoNotOptimize(TryParseLevelData(text, level));
    }
}
BENCHMARK(ReadLevel)->Name("read a level of 120 tiles")->Unit(benchmark::kMillisecond);

void Deal(benchmark::State& state) {
    Assets assets;
    GameplayTileIconsConfig icons;
    if (!assets.OpenPacked("build/release/packed") ||
        !FromJson(*assets.FindData("config", "DefaultTileIconsConfig"), icons)) {
        return state.SkipWithError("the content is not built");
    }
    icons.Initialize();
    Random random(1);
    const LevelData data = StackedLevel(120);
    for (auto _ : state) {
        // Built anew each time because dealing writes into the tiles, so the time measured
        // includes this construction.
        GameplayLevel level(data, random);
        RandomTilesGenerator(icons, random).GenerateTilesForLevel(level, {});
        if (level.BoardsList[0].TilesList[0]->TileType == 0) return state.SkipWithError("there are no icons");
    }
}
BENCHMARK(Deal)->Name("deal 120 tiles")->Unit(benchmark::kMillisecond);

void Expose(benchmark::State& state) {
    Random random(1);
    TileBoard board(GameplayLevel(StackedLevel(200), random).BoardsList[0]);
    for (auto _ : state) board.RecalculateExposed();
}
BENCHMARK(Expose)->Name("find what 200 tiles cover")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace vantrel

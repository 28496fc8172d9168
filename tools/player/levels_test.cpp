#include <gtest/gtest.h>

#include <cstdio>
#include <future>
#include <set>

#include "engine/base/random.h"
#include "engine/bundles/assets.h"
#include "engine/records/json.h"
#include "framework/core/result.h"
#include "game/level/levels/gameplay_level.h"
#include "game/level/progress/level_feature.h"
#include "game/level/special/ftue_config.h"
#include "tools/player/board_player.h"
#include "tools/player/board_solver.h"

namespace vantrel {
namespace {

constexpr int Deals = 200, PlayedDeals = 100;

struct Bounds {
    int from = 0, to = 100;
};

/// How many of the deals somebody should win who sees only what lies open. With so few deals chance moves the
/// result: the road itself aims at 70 to 95 %, and at 40 to 60 % where it is hard.
Bounds WantedWins(int number, const LevelData& level) {
    if (number <= 2) return {100, 100};
    if (number <= 10) return {92, 100};
    if (level.IsHardLevel) return {32, 70};
    return {level.IsCoinRush ? 50 : 60, 100};
}

struct Outcome {
    int won = 0;
    Bounds wanted;
    std::string faults;
    std::set<std::string> left;  ///< the special tiles that were still there when the player gave up
};

Outcome TryLevel(int number, const std::string& text, const GameplayTileIconsConfig& icons) {
    Outcome outcome;
    LevelData level;
    if (!TryParseLevelData(text, level) || level.BoardsList.empty()) return {.faults = "cannot be read"};
    if (const Result rules = level.Validate(); rules.Failed()) return {.faults = rules.ToString()};
    outcome.wanted = WantedWins(number, level);
    for (uint64_t seed = 1; seed <= Deals; ++seed) {
        Random random(seed * 1000 + static_cast<uint64_t>(number));
        GameplayLevel play(level, random);
        DealLevel(play, number, seed, icons, random);
        bool isWon = true;
        for (const GameplayBoard& board : play.BoardsList) {
            std::map<TileType, int> counts;
            for (const TilePtr& tile : board.TilesList) {
                if (tile->IsPlain() || tile->TileType != 0) ++counts[tile->TileType];
                for (const TilePtr& held : tile->GoodyBagTileDatas) ++counts[held->TileType];
            }
            for (const auto& [type, count] : counts) {
                if (type == 0 || count % 3 != 0)
                    outcome.faults +=
                        " icon " + std::to_string(type) + " is there " + std::to_string(count) + " times;";
            }
            if (seed > PlayedDeals) continue;
            std::vector<TilePtr> left;
            const bool isBoardWon = PlayByEye(board, random, &left);
            isWon = isWon && isBoardWon;
            bool isSolved = isBoardWon || !CanSolve(board.TilesList);
            for (const size_t width : {10u, 80u, 600u})
                isSolved = isSolved || SolveBoard(board.TilesList, {}, Rack::MaxMatchingSlots, width);
            if (!isSolved) outcome.faults += " no way through deal " + std::to_string(seed) + ";";
            for (const TilePtr& tile : left) {
                if (!tile->IsPlain()) outcome.left.insert(KindOf(tile->SpecialTileType).Name);
            }
        }
        outcome.won += isWon && seed <= PlayedDeals ? 100 / PlayedDeals : 0;
    }
    return outcome;
}

class LevelsTest : public testing::Test {
protected:
    LevelsTest() { EXPECT_TRUE(assets.OpenPacked("packed")); }

    Assets assets;
};

/// What is new comes alone, on a level's first board, so that one look and one sentence explain it.
TEST_F(LevelsTest, BringOneNewKindAtATime) {
    FTUEConfig explanations;
    ASSERT_TRUE(FromJson(*assets.FindData("config", "FTUEConfig"), explanations));
    const auto isExplained = [&](SpecialTileType kind) {
        return std::ranges::count(explanations._unlockMechanicsPopupDatas, kind,
                                  &SpecialTilePopupData::Type) > 0;
    };
    std::set<SpecialTileType> known;
    for (int number = 1;; ++number) {
        const std::string* text =
            assets.FindData("levels", GetLevelName(std::to_string(number), GameType::Default));
        LevelData level;
        if (!text || !TryParseLevelData(*text, level)) break;
        for (const SingleBoard& board : level.BoardsList) {
            std::set<SpecialTileType> news;
            for (const TileData& tile : board.TilesList) {
                for (const SpecialTileType kind : KindsOf(GameplayTileData(0, tile, 0)))
                    if (isExplained(kind) && known.insert(kind).second) news.insert(kind);
            }
            EXPECT_LE(news.size(), &board == &level.BoardsList.front() ? 1u : 0u) << "level " << number;
        }
    }
    EXPECT_GT(known.size(), 20u);
}

/// Known levels come again after the last one, in waves as before.
TEST_F(LevelsTest, ComeAgainInWaves) {
    SCOPED_TRACE(
        "Hard levels should come 4 to 8 levels apart, and coin rushes 8 to 20. Behind the last level, "
        "RandomSeed in content/config/FeatureConfigs/LevelFeatureConfig.json gives their order.");
    LevelFeatureConfig config;
    ASSERT_TRUE(FromJson(*assets.FindData("config", "FeatureConfigs/LevelFeatureConfig"), config));
    const std::vector<int> order = ShuffleLevels(config);
    const auto distances = [&](auto isMeant) {
        const int last = config.RealLevelsRange.y;
        std::vector<int> places;
        const auto note = [&](int place, int number) {
            LevelData level;
            const std::string name = GetLevelName(std::to_string(number), GameType::Default);
            if (TryParseLevelData(*assets.FindData("levels", name), level) && isMeant(level))
                places.push_back(place);
        };
        for (int number = config.RealLevelsRange.x; number <= last; ++number) note(number, number);
        for (size_t i = 0; i < 2 * order.size(); ++i)
            note(last + 1 + static_cast<int>(i), order[i % order.size()]);
        Bounds between{1000, 0};
        for (size_t i = 1; i < places.size(); ++i) {
            between.from = std::min(between.from, places[i] - places[i - 1]);
            between.to = std::max(between.to, places[i] - places[i - 1]);
        }
        return between;
    };
    const Bounds hard = distances([](const LevelData& level) { return level.IsHardLevel; });
    EXPECT_GE(hard.from, 4);
    EXPECT_LE(hard.to, 8);
    const Bounds rushes = distances([](const LevelData& level) { return level.IsCoinRush; });
    EXPECT_GE(rushes.from, 8);
    EXPECT_LE(rushes.to, 20);
}

/// Every level keeps the rules for drawing levels and can be won whatever the deal, the first ones by
/// anybody.
TEST_F(LevelsTest, CanBeWon) {
    GameplayTileIconsConfig icons;  // a dozen for each garden, whatever pictures are shipped
    for (int i = 0; i < 36; ++i) icons.tileIconScenePairs.push_back({.Sprite = "icon", .SceneId = i / 12});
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
        std::printf("%s: %d %% of the deals won by eye\n", name.c_str(), outcome.won);
        EXPECT_GE(outcome.won, outcome.wanted.from)
            << name << "; what the player by eye left there: " << testing::PrintToString(outcome.left);
        EXPECT_LE(outcome.won, outcome.wanted.to) << name;
    }
}

}  // namespace
}  // namespace vantrel

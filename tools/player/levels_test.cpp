/*
 * Tests the packed levels as content rather than the code that runs them. One test walks the
 * numbered levels for the pace of new tile kinds, one checks the order in which known levels
 * return, and the last deals and plays every level. That last one runs `TryLevel` in a task for
 * each level, which gathers faults and wins in an `Outcome`; the expectations are checked
 * afterwards in the test's own thread.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <future>
#include <set>
#include <utility>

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

// All deals have their icons counted, but only the first `PlayedDeals` are played. That number
// must divide 100, since a win adds the whole number 100 / PlayedDeals to the percentage: with 30,
// a perfect result would be 90.
constexpr int Deals = 200, PlayedDeals = 100;

// Both ends are inclusive. The defaults accept any percentage, so a level that returns early with
// faults does not also fail on its wins.
struct Bounds {
    int from = 0, to = 100;
};

/// How many of the deals somebody should win who sees only what lies open. With so few deals chance moves the
/// result: the road itself aims at 70 to 95 %, and at 40 to 60 % where it is hard.
Bounds WantedWins(int number, const LevelData& level) {
    // The first match decides: a hard level 8 still needs 92 %, and a hard coin rush gets the
    // bounds for hard levels.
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
        // Level 7 in deal 3 gets 3007, so a failure can be repeated. Building, dealing and playing
        // draw from this one generator in turn, so changing their order changes the results.
        Random random(seed * 1000 + static_cast<uint64_t>(number));
        GameplayLevel play(level, random);
        DealLevel(play, number, seed, icons, random);
        bool isWon = true;
        for (const GameplayBoard& board : play.BoardsList) {
            std::map<TileType, int> counts;
            for (const TilePtr& tile : board.TilesList) {
                // A plain tile counts even without an icon, so that type 0 shows up as a fault
                // below; a special tile counts only if it has one.
                if (tile->IsPlain() || tile->TileType != 0) ++counts[tile->TileType];
                for (const TilePtr& held : tile->GoodyBagTileDatas) ++counts[held->TileType];
            }
            for (const auto& [type, count] : counts) {
                // Counted for each board separately, as three alike must meet on the same board: 6
                // passes, 4 does not.
                if (type == 0 || count % 3 != 0)
                    outcome.faults +=
                        " icon " + std::to_string(type) + " is there " + std::to_string(count) + " times;";
            }
            if (seed > PlayedDeals) continue;
            std::vector<TilePtr> left;
            const bool isBoardWon = PlayByEye(board, random, &left);
            isWon = isWon && isBoardWon;
            // The solver is asked only about boards that the player by eye lost and that hold
            // nothing special; a lost special board counts against the wins but is no fault.
            bool isSolved = isBoardWon || !CanSolve(board.TilesList);
            // Cheap narrow beams go first, and the short circuit skips the wider ones once a way
            // is found. A fault means that even 600 found none, not that none exists.
            for (const size_t width : {10u, 80u, 600u})
                isSolved = isSolved || SolveBoard(board.TilesList, {}, Rack::MaxMatchingSlots, width);
            if (!isSolved) outcome.faults += " no way through deal " + std::to_string(seed) + ";";
            for (const TilePtr& tile : left) {
                if (!tile->IsPlain()) outcome.left.insert(KindOf(tile->SpecialTileType).Name);
            }
        }
        // The seed has to be tested too: in deals that are not played, `isWon` simply stays true.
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
                // `isExplained` comes first so that `known` holds only explained kinds; `insert`
                // then reports each as new just once, on the first board that has it.
                for (const SpecialTileType kind : KindsOf(GameplayTileData(0, tile, 0)))
                    if (isExplained(kind) && known.insert(kind).second) news.insert(kind);
            }
            // Comparing addresses tells whether this is the first board, which may bring one new
            // kind; later boards may bring none.
            EXPECT_LE(news.size(), &board == &level.BoardsList.front() ? 1u : 0u) << "level " << number;
        }
    }
    // The loop ends quietly at the first level that is absent or unreadable, so this makes sure
    // that it got far enough to mean something.
    EXPECT_GT(known.size(), 20u);
}

/// Known levels come again after the last one. Their order hangs on chance, and not every seed keeps hard
/// levels apart, or those that were played last away from the beginning.
TEST_F(LevelsTest, ComeAgainInWaves) {
    LevelFeatureConfig config;
    ASSERT_TRUE(FromJson(*assets.FindData("config", "FeatureConfigs/LevelFeatureConfig"), config));
    const Bounds road{config.RealLevelsRange.x, config.RealLevelsRange.y};
    std::set<int> hard, rushes;
    for (int number = road.from; number <= road.to; ++number) {
        LevelData level;
        const std::string name = GetLevelName(std::to_string(number), GameType::Default);
        ASSERT_TRUE(TryParseLevelData(*assets.FindData("levels", name), level)) << name;
        if (level.IsHardLevel) hard.insert(number);
        if (level.IsCoinRush) rushes.insert(number);
    }
    const auto keepDistance = [&](const std::set<int>& levels, const std::vector<int>& order, Bounds wanted) {
        if (levels.empty()) return true;
        // Counting starts from the last such level on the road. If the road ends at 100 with 95
        // hard, and the fourth in the order is hard, the distance is 104 - 95 = 9. The second
        // round measures the seam where the order's end meets its beginning.
        int last = *levels.rbegin(), place = road.to;
        for (int round = 0; round < 2; ++round) {
            for (const int number : order) {
                ++place;
                if (!levels.contains(number)) continue;
                const int distance = place - std::exchange(last, place);
                if (distance < wanted.from || distance > wanted.to) return false;
            }
        }
        return true;
    };
    const auto comeLate = [&](const std::vector<int>& order) {
        constexpr int levelsOfFiveEvenings = 20;
        int place = road.to;
        // With a road to 100, level 95 may return at place 115 at the earliest, fifteenth in the
        // order.
        return std::ranges::all_of(order,
                                   [&](int number) { return ++place - number >= levelsOfFiveEvenings; });
    };
    LevelFeatureConfig good = config;
    // The search starts at the configured seed, so if that one is good, nothing changes and the
    // check below passes; otherwise the failure shows the seed to use.
    for (int tries = 0; tries < 1'000'000; ++tries, ++good.RandomSeed) {
        const std::vector<int> order = ShuffleLevels(good);
        if (comeLate(order) && keepDistance(hard, order, {3, 16}) && keepDistance(rushes, order, {4, 40}))
            break;
    }
    EXPECT_EQ(config.RandomSeed, good.RandomSeed) << "which goes into LevelFeatureConfig.json, so that no "
                                                     "level comes again soon, and hard ones keep apart";
}

/// Every level keeps the rules for drawing levels and can be won whatever the deal, the first ones by
/// anybody.
TEST_F(LevelsTest, CanBeWon) {
    GameplayTileIconsConfig icons;  // a dozen for each garden, whatever pictures are shipped
    for (int i = 0; i < 36; ++i) icons.tileIconScenePairs.push_back({.Sprite = "icon", .SceneId = i / 12});
    icons.Initialize();

    const std::string prefix = "lvl_";
    constexpr int advanced = 21;  // whoever plays levels beside the main road
    // The number leads the key so that level 2 is reported before level 10; the name keeps apart
    // the side levels, which all share one number.
    std::map<std::pair<int, std::string>, std::future<Outcome>> outcomes;
    for (const std::string& name : assets.Names("levels")) {
        const int number = name.starts_with(prefix) ? std::stoi(name.substr(prefix.size())) : advanced;
        // Each task gets its own copy of the text but shares `icons`, which therefore must be
        // initialized before this loop and outlive the futures.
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

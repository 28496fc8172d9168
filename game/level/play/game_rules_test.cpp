#include "game/level/play/game_rules.h"

#include <gtest/gtest.h>

#include <functional>
#include <set>

#include "framework/core/enum_names.h"
#include "game/level/play/level_play.h"

namespace vantrel {
namespace {

using enum GameType;

TEST(GameRules, FollowFromWhatIsPlayed) {
    const auto against = [](PlayClock clock) {
        return [clock](const GameRules& rules) { return rules.Clock == clock; };
    };
    const auto losing = [](LeavingCost cost) {
        return [cost](const GameRules& rules) { return rules.Leaving == cost; };
    };
    const struct {
        const char* what;
        std::function<bool(const GameRules&)> isTrue;
        std::set<GameType> where;
        bool isTrueInTests;  ///< which leave nothing behind
    } cases[] = {
        {"on the main road", &GameRules::IsOnMainRoad, {Default, CoinRush}, false},
        {"costs a life", &GameRules::CostsALife, {Default, ZenZone}, false},
        {"has events", &GameRules::HasEvents, {Default}, false},
        {"has power-ups", &GameRules::HasPowerUps, {Default}, true},
        {"has a menu", &GameRules::HasMenu, {Default, ZenZone}, false},
        {"is always won", &GameRules::IsAlwaysWon, {CoinRush}, true},
        {"against a countdown", against(PlayClock::Countdown), {DailyChallenge, CoinRush}, true},
        {"against a stopwatch", against(PlayClock::Stopwatch), {SamuraiBlitz}, true},
        {"leaving costs a life", losing(LeavingCost::Life), {Default, ZenZone}, false},
        {"leaving ends the try", losing(LeavingCost::Try), {DailyChallenge, SamuraiBlitz, CoinRush}, false},
    };
    for (const auto& [what, isTrue, where, isTrueInTests] : cases) {
        for (const GameType type :
             {Default, DailyChallenge, TapIntoItChallenge, ZenZone, SamuraiBlitz, CoinRush}) {
            EXPECT_EQ(isTrue(RulesOf(type)), where.contains(type)) << what << ", " << EnumName(type);
            EXPECT_EQ(isTrue(RulesOf(type, true)), isTrueInTests && where.contains(type))
                << what << ", a test of " << EnumName(type);
        }
    }
}

TEST(LevelPlay, EndsInOneWayOnce) {
    using enum PlayState;
    const struct {
        std::vector<PlayState> way;
        PlayState next;
        bool isPossible;
    } cases[] = {
        {{}, Ended, false},
        {{Loading}, Playing, false},
        {{Loading}, Ended, true},
        {{Loading, Falling, Playing}, SwitchingBoards, true},
        {{Loading, Falling, Playing, SwitchingBoards}, Stopped, true},  // the time runs on
        {{Loading, Falling, Playing, SwitchingBoards, Stopped}, Playing, true},
        {{Loading, Falling, Playing, Stopped}, Stopped, false},
        {{Loading, Falling, Playing, Stopped}, Ended, true},
        {{Loading, Falling, Playing, Ended}, Ended, false},
        {{Loading, Falling, Playing, Ended}, Stopped, false},
        {{Loading, Falling, Playing, Ended}, Playing, false},
        {{Loading, Falling, Playing, Ended}, Loading, true},
        {{Loading, Falling, Falling}, Playing, true},
    };
    for (const auto& [way, next, isPossible] : cases) {
        LevelPlay play;
        for (const PlayState state : way) play.Go(state);
        const PlayState before = play.State();
        EXPECT_EQ(play.Go(next), isPossible) << &way - &cases[0].way;
        EXPECT_EQ(play.State(), isPossible ? next : before);
    }
}

}  // namespace
}  // namespace vantrel

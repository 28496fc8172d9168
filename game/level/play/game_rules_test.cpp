#include "game/level/play/game_rules.h"

#include <gtest/gtest.h>

#include "game/level/play/level_play.h"

namespace vantrel {
namespace {

using enum GameType;

TEST(GameRules, FollowFromWhatIsPlayed) {
    const struct {
        GameType type;
        bool road, life, events, powerUps;
        PlayClock clock;
        LeavingCost leaving;
    } cases[] = {
        {Default, true, true, true, true, PlayClock::None, LeavingCost::Life},
        {CoinRush, true, false, false, false, PlayClock::Countdown, LeavingCost::Try},
        {DailyChallenge, false, false, false, false, PlayClock::Countdown, LeavingCost::Try},
        {SamuraiBlitz, false, false, false, false, PlayClock::Stopwatch, LeavingCost::Try},
        {ZenZone, false, true, false, false, PlayClock::None, LeavingCost::Life},
        {TapIntoItChallenge, false, false, false, false, PlayClock::None, LeavingCost::Nothing},
    };
    for (const auto& [type, road, life, events, powerUps, clock, leaving] : cases) {
        SCOPED_TRACE(static_cast<int>(type));
        const GameRules rules = RulesOf(type), test = RulesOf(type, true);
        EXPECT_EQ(rules.GameType, type);
        EXPECT_EQ(rules.IsOnMainRoad, road);
        EXPECT_EQ(rules.CostsALife, life);
        EXPECT_EQ(rules.HasEvents, events);
        EXPECT_EQ(rules.HasPowerUps, powerUps);
        EXPECT_EQ(rules.Clock, clock);
        EXPECT_EQ(rules.Leaving, leaving);
        EXPECT_EQ(rules.IsAlwaysWon, type == CoinRush);
        EXPECT_EQ(rules.HasMenu, type == Default || type == ZenZone);
        EXPECT_TRUE(test.HasPowerUps == powerUps && test.Clock == clock);
        EXPECT_FALSE(test.IsOnMainRoad || test.CostsALife || test.HasEvents || test.HasMenu)
            << "a test leaves nothing behind";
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

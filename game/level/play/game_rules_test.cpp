#include "game/level/play/game_rules.h"

#include <gtest/gtest.h>

#include <tuple>

#include "framework/core/enum_names.h"
#include "game/level/play/level_play.h"

namespace vantrel {
namespace {

TEST(GameRules, ATestIsPlayedByTheSameOnesAndLeavesNothingBehind) {
    for (const GameType type : {GameType::Default, GameType::DailyChallenge, GameType::TapIntoItChallenge,
                                GameType::ZenZone, GameType::SamuraiBlitz, GameType::CoinRush}) {
        SCOPED_TRACE(EnumName(type));
        const GameRules usual = RulesOf(type), test = RulesOf(type, true);
        EXPECT_EQ(usual.GameType, type);
        EXPECT_EQ(std::tuple(test.GameType, test.HasPowerUps, test.Clock, test.IsAlwaysWon),
                  std::tuple(usual.GameType, usual.HasPowerUps, usual.Clock, usual.IsAlwaysWon));
        EXPECT_FALSE(test.IsOnMainRoad || test.CostsALife || test.HasEvents || test.HasMenu);
        EXPECT_EQ(test.Leaving, LeavingCost::Nothing);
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

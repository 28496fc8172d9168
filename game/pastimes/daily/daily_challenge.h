#pragma once

#include <chrono>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "framework/core/config.h"
#include "game/pastimes/daily/daily_challenge_records.h"

namespace vantrel {

struct DailyChallengeConfig : BaseFeatureConfig {
    Vec2i LevelsRange{11, 30};       ///< whose boards are mixed anew each day, both included
    Vec2i NewbieLevelsRange{4, 12};  ///< for the first challenges that a player completes
    int NewbieLevels = 7;
    int BoardsCount = 3;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeConfig, (BaseFeatureConfig),
                      (LevelsRange, NewbieLevelsRange, NewbieLevels, BoardsCount))

enum class DailyChallengeDayState { Inactive = 0, Completed = 1, Available = 2 };

/// The rules of the daily challenge. Days are those of UTC.
namespace DailyChallenge {

using Day = std::chrono::year_month_day;

constexpr int MilestonesCount = 4;

/// "DailyChallengeLevel_5_3_2025", under which the record keeps the day.
std::string LevelName(Day day);
int DaysInMonth(Day day);

/// Days that were missed can be played as long as their month lasts.
DailyChallengeDayState StateOf(const DailyChallengeData& data, Day day, Day today);
int CompletedDays(const DailyChallengeData& data, Day month);

/// The third milestone is reached with 21 days, the last one with the whole month.
int MilestoneDays(int milestone, Day month);
/// Those that the completed days have reached, each once.
std::vector<int> TakeReachedMilestones(DailyChallengeData& data, Day month);

/// The numbered levels that lend their boards, easier ones first. The same for everybody.
std::vector<int> LevelsOf(Day day, Vec2i range, int count);

/// What the boards up to `board` bring, each once for a day however often it is played.
Items TakeBoardRewards(DailyChallengeLevelData& level, const DailyChallengeGameContent& content, int board);

}  // namespace DailyChallenge

}  // namespace vantrel

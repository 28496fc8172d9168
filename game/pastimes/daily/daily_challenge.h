#pragma once

#include <array>
#include <chrono>
#include <optional>
#include <string>
#include <vector>

#include "framework/core/config.h"
#include "game/pastimes/daily/daily_challenge_records.h"

namespace vantrel {

/// A board of a challenge whose end is paid.
struct CheckpointData {
    CheckpointData() = default;
    CheckpointData(int checkpointSublevel, Items reward)
        : _checkpointSublevel(checkpointSublevel + 1), _reward(std::move(reward)) {}

    int CheckpointSubLevel() const { return _checkpointSublevel - 1; }

    int _checkpointSublevel = 0;  ///< authors count from 1
    Items _reward;
};
BOOST_DESCRIBE_STRUCT(CheckpointData, (), (_checkpointSublevel, _reward))

/// The settings of a level, out of content/challenges. The clock, the price and the rewards that count are
/// the server's.
struct DailyChallengeLevelConfig {
    std::string _levelAsset;  ///< "dc_lvl_7"
    int _timeInSeconds = 0, _playPrice = 150;
    std::vector<CheckpointData> _checkpoints;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeLevelConfig, (), (_levelAsset, _timeInSeconds, _playPrice, _checkpoints))

struct DailyChallengeConfig : BaseFeatureConfig {
    bool _isCalendarEnabled = false;  ///< a completed week is celebrated, and brings the reward
    Items _calendarReward;
    std::vector<Items> _milestonesReward;  ///< when the server has sent none that the game knows
};
BOOST_DESCRIBE_STRUCT(DailyChallengeConfig, (BaseFeatureConfig),
                      (_isCalendarEnabled, _calendarReward, _milestonesReward))

enum class DayViewButtonState { Inactive = 0, Completed = 1, Available = 2 };

/// The rules of the daily challenge. Days are those of UTC.
namespace DailyChallenge {

using Day = std::chrono::year_month_day;

constexpr int MilestonesCount = 4, NewbieLevels = 7, WeekDays = 7;

/// The name under which the record keeps a day: "DailyChallengeLevel_5_3_2025".
std::string GetLevelNameForDate(Day day);
int DaysInMonth(Day day);
/// The level for a day that has none of its own: that of its number in any month, or the next one for
/// beginners.
std::string UsualLevelName(const DailyChallengeData& data, Day day);
void CompleteNewbieLevel(DailyChallengeData& data);

/// How a day stands. Those that were missed can be played as long as their month lasts.
DayViewButtonState GetDayState(const DailyChallengeData& data, Day day, Day today);
int CompletedDays(const DailyChallengeData& data, Day month);
/// Whether all days of the month are done, as far as it has come.
bool AllDaysCompleted(const DailyChallengeData& data, Day today);

/// The days of a week, from Monday to Sunday.
std::array<Day, WeekDays> WeekOf(Day day);
bool IsWeekCompleted(const DailyChallengeData& data, Day day);

/// How many days a milestone asks for. The third one is reached with 21 days, the last one with the whole
/// month.
int MilestoneDays(int milestone, Day month);
/// A milestone of one month, numbered from 0.
struct Milestone {
    Day month;
    int number = 0;
};
bool IsPaid(const DailyChallengeData& data, Milestone milestone);
void MarkAsPaid(DailyChallengeData& data, Milestone milestone);
/// The first milestone that was reached and not paid. Those of the month before can still be had, as its last
/// day may end in this one.
std::optional<Milestone> NextToPay(const DailyChallengeData& data, Day today);
Items GetMilestoneReward(const DailyChallengeGameContent& content, const DailyChallengeConfig& config,
                         int milestone);

/// Takes what the boards up to `board` bring, each once for a day however often it is played.
Items GetAchievedReward(DailyChallengeLevelData& level, const DailyChallengeGameContent& content, int board);

}  // namespace DailyChallenge

}  // namespace vantrel

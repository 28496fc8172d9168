#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "framework/core/feature_resolver.h"
#include "game/goods/notices/pastime_icon.h"
#include "game/goods/occasions/feature_unlock.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/debug/tester_commands.h"
#include "game/pastimes/daily/daily_challenge.h"
#include "game/pastimes/daily/daily_challenge_records.h"

namespace vantrel {

class Preferences;
class Timer;
struct PendingGrant;

/// What a try of the daily challenge takes from the player.
struct DailyTry {
    DailyChallenge::Day offeredOn{};
    int freeLeft = 0, freeTotal = 0;  ///< it is free while some are left
    Items price;                      ///< otherwise
    bool isPaidByAd = false;

    bool IsFree() const { return !isPaidByAd && freeLeft > 0; }
    /// The price in coins.
    int64_t Price() const { return IsFree() || isPaidByAd ? 0 : TotalOf(price._coins); }
};

/// The daily challenge: a level of its own each day, played against the clock. The first try of a day is
/// free, with the pass the second one, too; further ones, and days that were missed, cost coins. What happens
/// in the level stands in `DailyChallengeMode`.
class DailyChallengeFeature : public BaseFeature,
                              public IPastime,
                              public ILobbyPopupSource,
                              public IFeatureUnlock,
                              public ITesterCommands {
public:
    using Day = DailyChallenge::Day;

    explicit DailyChallengeFeature(Preferences& preferences) : _preferences(preferences) {}

    bool IsUnlocked() const { return Content() != nullptr; }

    Day GetUtcToday() const;
    int64_t GetTimeLeft() const { return DateTimeUtils::SecondsLeftToday(); }
    DayViewButtonState GetDayState(Day day) const;
    int CompletedDays() const { return DailyChallenge::CompletedDays(Data(), GetUtcToday()); }
    /// Tells later whether today's level can be had.
    void FindTodaysLevel(std::function<void(bool isThere)> onAnswer);

    void SetChallengeDate(Day day) { _selectedDay = day; }

    int AvailableFreeTries(Day day) const;
    /// What the next try of the selected day takes.
    DailyTry NextTry() const;
    /// Goes to the level of the selected day, or begins it anew. False when the coins do not suffice. It
    /// takes what the player was offered as they pressed the button, even if another day has begun since, and
    /// takes it once the level stands.
    bool PlayDailyChallenge(const DailyTry& offered);
    /// Whether watching an advertisement also pays a try: a few times a day from the calendar, and a few
    /// times for each level after a loss.
    bool IsPlayLevelAdAvailable() const;
    void PlayDailyChallengeAfterAd(DailyTry offered, std::function<void()> onPlay);

    /// Whether what the challenge has brought may be had once more for watching an advertisement.
    bool IsDoubleRewardAvailable() const;
    void DoubleReward(const Items& reward, std::function<void()> onDoubled);

    void ShowPlayPopup();
    /// The day that was completed last, until the calendar has celebrated it.
    std::optional<Day> CompletedDay() const { return _completedDay; }
    void RemoveCompletedDay() { _completedDay.reset(); }
    /// The milestone that the completed days of the month have reached. The calendar hands it over.
    std::optional<DailyChallenge::Milestone> WaitingMilestone() const;
    bool IsMilestonePaid(int number) const;
    Items GetMilestoneReward(int number) const;
    void PayMilestone(DailyChallenge::Milestone milestone);
    /// The chest of a week with all its days. It waits in the record until the player has seen it open.
    Items WaitingWeekReward() const;
    void DepositWeekReward();
    /// Pays what a play has brought. It waits in the record until the player has seen it arrive.
    void DepositPlayReward();

    PastimeSign Sign() const override;
    void OnLobbyIconClick() override;

    /// Looks whether a new day has begun.
    void CheckEventSchedule() override;
    /// Opens the calendar when the player has come home, if it was the challenge that ended. Until the first
    /// one is played, the calendar also comes by itself once in a run of the game.
    void CheckAndShowPopup() override;
    LobbyTurn Turn() const override { return LobbyTurn::DailyChallenge; }
    bool WillBeUnlocked(int& levelsLeft, int& unlockThreshold) const override;
    std::string UnlockIcon() const override { return "icon_calendar"; }

    // For testers:
    /// This month's days have never been played.
    void ClearProgress();
    void ClearProgressForLevel(const std::string& levelName);
    /// Plays the level of "5" or "5_3_2025" instead of the selected day's one, until `ResetDay`.
    void SetDay(const std::string& day) { _debugLevelName = "DailyChallengeLevel_" + day; }
    void ResetDay();
    /// Lets days to come be played, too.
    void SetDebugUnlockAll() { _debugUnlockAll = true; }
    std::vector<TesterCommand> Commands() override;

    // For the level that is played:
    using ConfigLoaded = std::function<void(const ResultOf<DailyChallengeLevelConfig>&)>;
    void LoadSelectedLevel(ConfigLoaded onLoaded);
    std::string LevelName() const;
    /// The challenge's settings. None while it is not for this player.
    const DailyChallengeGameContent* Content() const;
    /// What has been paid and tried in the selected day's level. Beginners may meet the same one on several
    /// days.
    DailyChallengeLevelData& SelectedLevel() const;
    /// Takes for the try that begins what the player has agreed to.
    void PayTry(const std::string& levelAsset);
    /// Gives what the play has brought. It waits in the record, saved together with what was reached, for
    /// `DepositPlayReward`.
    Items EndPlay(size_t boardsPassed, bool isWon);

    void Dispose() override;

protected:
    void Initialize() override;

private:
    void LoadConfig(const std::string& levelName, Day day, ConfigLoaded onLoaded);
    DailyChallengeData& Data() const;
    DailyChallengeLevelData& SelectedDay() const;
    bool IsSwitchedOff() const;
    void GoToChallenge(const DailyTry& offered);
    void GiveFreeTriesBack();
    void WaitForNextDay();
    /// Gives what the selected day brings, which it does once.
    Items CompleteDay(const DailyChallengeGameContent& content);
    void CompleteInWeek();
    const PendingGrant* WaitingWeek() const;
    void TryShowCompletedPopup();

    Preferences& _preferences;
    DailyChallengeConfig _config;
    Day _selectedDay{};
    Day _begunOn{};                   ///< when the player chose to begin the last try
    std::optional<DailyTry> _agreed;  ///< for the try that is about to start
    std::optional<Day> _completedDay;
    std::optional<Day> _newInWeek;  ///< the same, until its week has been shown
    bool _hasPlayed = false;        ///< and has not seen the calendar since
    bool _hasSeenCalendar = false;  ///< in this run of the game
    std::shared_ptr<Timer> _dayTimer;

    std::string _debugLevelName;
    bool _debugUnlockAll = false;
};

}  // namespace vantrel

#pragma once

#include <functional>

#include "framework/core/feature_resolver.h"
#include "game/goods/milestones/lobby_guest.h"
#include "game/level/play/game_mode.h"
#include "game/pastimes/daily/daily_challenge.h"
#include "game/pastimes/daily/daily_challenge_records.h"

namespace vantrel {

/// The daily challenge: a level of its own each day, played against the clock. The first try of a day is
/// free; further ones, and days that were missed, cost coins.
class DailyChallengeFeature : public BaseFeature, public IGameMode, public ILobbyGuest {
public:
    using Day = DailyChallenge::Day;

    bool IsUnlocked() const { return Content() != nullptr; }

    Day Today() const;
    int64_t SecondsToNextDay() const;
    DailyChallengeDayState StateOf(Day day) const { return DailyChallenge::StateOf(Data(), day, Today()); }
    int CompletedDays() const { return DailyChallenge::CompletedDays(Data(), Today()); }

    Day SelectedDay() const { return _selectedDay; }
    void SetChallengeDate(Day day) { _selectedDay = day; }

    int AvailableFreeTries(Day day) const;
    Items ReattemptPrice() const;
    /// In coins; 0 while a free try is left.
    int64_t NextTryPrice() const;
    /// Goes to the level of the selected day, or begins it anew. False when the coins do not suffice. The try
    /// is paid once the level stands.
    bool PlayDailyChallenge();
    /// Watching an advertisement also pays a try: a few times a day from the calendar, and a few times for
    /// each level after a loss.
    bool IsWatchAdAvailable() const;
    void PlayDailyChallengeAfterAd(std::function<void()> onPlay);

    /// What the challenge has brought may be had once more for watching an advertisement.
    bool IsDoubleRewardAvailable() const;
    void DoubleReward(const Items& reward, std::function<void()> onDoubled);

    void ShowPlayPopup();
    /// When the player has come home: back to the calendar, if it was the challenge that ended. Until the
    /// first one is played, the calendar also comes by itself once in a run of the game.
    void CheckAndShowPopup() override;
    LobbyTurn Turn() const override { return LobbyTurn::DailyChallenge; }

    // The level that is being played:
    void LoadLevel(LevelLoaded onLoaded) override;
    void OnStarted() override;
    std::string LevelName() const override { return DailyChallenge::LevelName(_selectedDay); }
    std::string Title() const override { return "Daily challenge"; }
    int Seconds() const override;
    std::vector<Items> BoardRewards() const override;
    size_t PassedBoards() const override;
    std::function<void()> OnWon() override;
    void OnLost(size_t board, bool outOfTime) override;

protected:
    void Initialize() override;

private:
    void TellEnd(bool isWon, const Items& reward) const;
    DailyChallengeData& Data() const;
    DailyChallengeLevelData& SelectedLevel() const;
    /// None while the challenge is not for this player.
    const DailyChallengeGameContent* Content() const;
    void GoToChallenge();

    DailyChallengeConfig _config;
    DailyChallengeLevelConfig _level;  ///< the one that was loaded last
    int _boardsCount = 0;              ///< of that level
    Day _selectedDay{};
    int64_t _startTime = 0;
    bool _isPaidByAd = false;  ///< the try that is about to start
    bool _hasPlayed = false;   ///< since the lobby was left
    bool _hasShownItself = false;
};

}  // namespace vantrel

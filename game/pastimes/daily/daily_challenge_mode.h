#pragma once

#include "framework/core/feature_resolver.h"
#include "game/level/play/game_mode.h"
#include "game/pastimes/daily/daily_challenge.h"

namespace vantrel {

/// The level of the selected day while it is played: its boards, its clock, and how it ends.
class DailyChallengeMode : public BaseFeature, public IGameMode {
public:
    void LoadLevel(LevelLoaded onLoaded) override;
    void OnStarted() override;
    void OnPlayBegan() override;
    std::string LevelName() const override;
    int Seconds() const override;
    std::vector<Items> BoardRewards() const override;
    size_t PassedBoards() const override;
    std::function<void()> OnWon() override;
    void OnStopped(size_t board, StoppedBy by) override;

protected:
    void Initialize() override;

private:
    void TellEnd(bool isWon, const Items& reward) const;

    DailyChallengeLevelConfig _level;  ///< the one that was loaded last
    size_t _boardsCount = 0;           ///< of that level
    int64_t _startTime = 0;            ///< as a date
    double _levelStartTime = 0;        ///< in game time, which stands still while the player is away
};

}  // namespace vantrel

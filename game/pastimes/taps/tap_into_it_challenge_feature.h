#pragma once

#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "game/goods/notices/pastime_icon.h"
#include "game/ground/clock/time_range.h"
#include "game/ground/debug/tester_commands.h"
#include "game/ground/items/items.h"
#include "game/level/play/game_mode.h"
#include "game/level/play/left_board.h"
#include "game/level/play/match_effect.h"

namespace vantrel {

struct NamedView;

struct TapIntoItChallengeConfig : BaseFeatureConfig {};
BOOST_DESCRIBE_STRUCT(TapIntoItChallengeConfig, (BaseFeatureConfig), ())

struct TapIntoItChallengeLevelConfig {
    std::vector<std::string> _levelAssets;  ///< in the order of play
    int _availableFromLevel = 0;
    DayOfWeekAndHour _startDay, _endDay;  ///< by the clock on the player's wall
};
BOOST_DESCRIBE_STRUCT(TapIntoItChallengeLevelConfig, (),
                      (_levelAssets, _availableFromLevel, _startDay, _endDay))

/// The crown taps, which the record calls `TapIntoItChallenge`: levels that are paid with crowns, one for
/// each touch. Matches on the main road bring crowns while the challenge is open. Coins that are found on its
/// boards are the player's at once, and a board that was left lies there as it was.
class TapIntoItChallengeFeature : public BaseFeature,
                                  public IGameMode,
                                  public IPastime,
                                  public IMatchEffect,
                                  public ITesterCommands {
public:
    /// Loads the levels' settings. A step of the sign-in.
    void LoadLevelConfig(Done onComplete);

    bool IsAvailable() const;
    int64_t Crowns() const;
    void GoToGameplay();
    /// Gives ten crowns for watching an advertisement.
    void GetCrowns();
    /// Lets testers play at any time.
    void SetDebugEnabled(bool isEnabled);
    std::vector<TesterCommand> Commands() override;

    PastimeSign Sign() const override;
    /// Shows the player the first time what awaits them; then it leads straight on.
    void OnLobbyIconClick() override;

    /// The effect of three alike on the main road, which bring a crown while the challenge is open.
    std::string EffectOf(const GameplayTileData& tile) const override;

    // The level that is being played:
    void LoadLevel(LevelLoaded onLoaded) override;
    std::string Title() const override { return "Crown taps"; }
    const TapIntoItChallengeLevelState* LeftBoard() const override;
    void OnLeftBoardLost() override;
    void SaveCurrentLevelState(const TapIntoItChallengeLevelState& board) override;
    void OnTouched() override;
    bool CanPayTouch() const override { return Crowns() > 0; }
    void OnTilesMatched(const GameplayTileData& tile, SceneObject& view) override;
    void OnLeaving(std::function<void()> leave) override;
    std::function<void()> OnWon() override;
    void OnStopped(size_t board, StoppedBy by) override;

protected:
    void Initialize() override;

private:
    std::string CurrentLevelName() const;
    int& SpentCrowns() const;
    /// Forgets how the board lay, but not whose turn it is: that one is dealt anew, also after a restart.
    void Forget();
    void EarnCrowns();
    void ShowPlayPopup();
    /// Shows the end with what the player has found, and leads home.
    void ShowEnd(const NamedView& view);

    TapIntoItChallengeLevelConfig _config;
    size_t _levelNumber = 0;
    int _collectedCrowns = 0;  ///< that have yet to be paid, in the level that is being played
    Items _earnedRewards;      ///< since the player came
    bool _playPopupShown = false, _debugAvailable = false;
};

}  // namespace vantrel

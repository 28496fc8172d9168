#pragma once

#include <optional>

#include "framework/controllers/base_view_controller.h"
#include "game/level/play/board_power_ups.h"
#include "game/level/play/gameplay_view.h"
#include "game/level/play/power_up_button_controller.h"
#include "game/level/play/special_tiles.h"

namespace vantrel {

class GameplayFeature;
struct TapIntoItChallengeLevelState;

/// Runs a level on the screen: tiles fall, the player takes them, boards follow each other, and it ends in a
/// win or a loss.
class GameplayController : public BaseViewController<GameplayView> {
public:
    GameplayController() { DefaultAssetName = "GameplayView"; }

    /// Clears the screen and asks for the current level, which comes back through `StartCurrentLevel`.
    void LoadCurrentLevel();
    void StartCurrentLevel();
    /// After a full rack: three tiles leave it, for nothing.
    void ContinuePlay();

    /// The player may take tiles now.
    bool IsLevelStarted() const;

protected:
    void OnViewLoaded() override;
    void OnChildrenDisposed() override;

private:
    void OnTileItemClick(TileItemView& tile);
    void TakeTile(TileItemView& tile);
    /// All other tiles that can be reached now.
    std::vector<TilePtr> OpenBeside(const GameplayTileData& tile) const;
    void OnLevelStarted();
    void CheckSubLevelComplete();
    void StartBoard(size_t index);
    TapIntoItChallengeLevelState LeaveBoard() const;
    void ResumeBoard(const TapIntoItChallengeLevelState& left);
    void StartSpecialTiles();
    void CompleteLevel();
    void StartCountdown();
    void StopClocks();
    void LoseLevel(bool outOfTime);
    void AddTime(int seconds);
    void UsePowerUp(PowerUpButtonController& button);
    void UpdatePowerUpAvailable();
    bool IsAvailable(ItemType kind) const;
    /// Introduces a help in the moment in which it would do something for the first time.
    void TryUnlockPowerUp();
    void PlayTutorial();

    GameplayFeature* _feature = nullptr;
    std::optional<BoardPowerUps> _powerUps;
    SpecialTilesList _specialTiles;
    bool _isLevelStarted = false;
    bool _isAnimating = false;  ///< a help is at work, or the next board is on its way
};

}  // namespace vantrel

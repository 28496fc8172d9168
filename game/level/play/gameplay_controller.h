#pragma once

#include <deque>
#include <optional>
#include <vector>

#include "framework/controllers/base_view_controller.h"
#include "framework/stage/stage_service.h"
#include "game/level/play/board_power_ups.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/gameplay_view.h"
#include "game/level/play/left_board.h"
#include "game/level/play/power_up_button_controller.h"
#include "game/level/play/special_tiles.h"

namespace vantrel {

/// Runs a level on the screen: tiles fall, the player takes them, boards follow each other, and it ends in a
/// win or a loss.
class GameplayController : public BaseViewController<GameplayView> {
public:
    GameplayController() { DefaultAssetName = "GameplayView"; }

    /// Clears the screen and asks for the current level, which comes back through `StartCurrentLevel`.
    void LoadCurrentLevel();
    void StartCurrentLevel();
    /// Goes on after a full rack: three tiles leave it, for nothing.
    void ContinueToPlayOnPrice();
    /// Goes on after a bomb: it goes out, and the last move is taken back if that is possible.
    void ActivateTickingBombUndo();
    /// Counts the board as cleared.
    void SkipCurrentBoard();

    PowerUpButtonController* ButtonOf(ItemType powerUp);

    /// Whether the player may take tiles now: nothing that is on its way keeps them from it.
    bool IsLevelStarted() const;
    /// Whether nothing will change any more before the player does something.
    bool IsAtRest() const;
    /// Whether this power-up would do anything just now.
    bool CanUse(ItemType powerUp) const;

protected:
    void OnViewLoaded() override;
    void OnChildrenDisposed() override;

private:
    /// Wraps what happens later: it comes to nothing when another play has begun by then.
    template <class F>
    auto InThisPlay(F callback) {
        return WhileAlive([this, play = Play().Number(), callback = std::move(callback)] {
            if (Play().Number() == play) callback();
        });
    }
    LevelPlay& Play() const { return _gameplayFeature->Play(); }
    /// Changes the state of the play. False when there is no way there from here.
    bool Go(PlayState state, std::optional<StoppedBy> by = {});
    void UpdateBanner();
    PlayedBoard ForSpecialTiles();
    void ListenToTiles();
    void ListenToButtons();

    void OnTileItemClick(TileItemView& tile);
    /// Takes a tile into the rack. `next` come after it by themselves, and don't count as moves.
    void ProcessDefaultTile(TileItemView& tile, const std::vector<TilePtr>& next = {});
    /// Calls back once the board is at rest, unless another play has begun by then. Never inside the call.
    void WhenAtRest(std::function<void()> callback) { _waitForRest.push_back(std::move(callback)); }
    /// Looks at the board in each frame, so that nobody who changes it has to tell.
    void OnFrame();
    /// Lets one of those who wait for the board to rest go on: that may set something going.
    void TellRest();
    void ShowMatchEffects(const TileItemView& matched);
    /// Makes a change to the board. Where a board that is left waits for the player, it is saved with what a
    /// touch or a match has cost and brought, and once more when all has come to rest.
    void ChangeBoard(const std::function<void()>& change);
    /// Lays out the level's boards, one of them as it was left. Gives its tiles that belong into the rack.
    std::vector<TilePtr> BuildBoards();
    /// How much larger the board is shown: in the first levels there is little to see and no power-up yet.
    float BoardScale();
    /// Whether the player has never played before.
    bool IsVeryFirst() const;
    void PlayIntro();
    void ShowIntros();
    void OnLevelStarted();
    void DealTiles(const std::function<void()>& onComplete);
    /// Asks whether the board is cleared, the rack full, or the next touch too dear.
    void CheckIfOver();
    void CompleteCurrentBoard();
    void SetCurrentBoard(size_t index);
    TapIntoItChallengeLevelState LeaveBoard() const;
    bool HasCountdown() const;
    void InitializeCurrentBoardData();
    void CompleteLevel();
    void OnCountdownTimerEnd();
    void StopClocks();
    void StopPlay(StoppedBy by);
    void UsePowerUp(PowerUpButtonController& button);
    /// Shows which power-ups would do anything.
    void UpdatePowerUpAvailable();
    /// Says so when only a power-up can help.
    void ShowHint();
    bool IsAvailable(ItemType kind) const;
    void SetPowerUpAtWork(bool isAtWork);
    /// Introduces a power-up in the moment in which it would do something for the first time.
    void TryProcessPowerUpsFTUE();
    void PlayTutorial();

    GameplayFeature* _gameplayFeature = nullptr;
    std::vector<DealtBoard> _dealt;
    std::optional<BoardPowerUps> _powerUps;
    std::vector<PowerUpButtonController*> _powerUpButtons;
    SpecialTilesList _specialTiles;                  ///< of this play
    std::deque<std::function<void()>> _waitForRest;  ///< in this play
    StageTurn _guidance;                             ///< of somebody who has never played
    StageTurn _finale;                               ///< of a level that is won
    bool _isPowerUpAtWork = false;
    bool _isChanging = false;  ///< the board, since it was at rest and saved
};

}  // namespace vantrel

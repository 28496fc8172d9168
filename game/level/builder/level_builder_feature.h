#pragma once

#include <functional>
#include <optional>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "game/level/levels/level_data.h"
#include "game/level/play/game_mode.h"

namespace vantrel {

class Random;

/// Plays the level that is open in the level editor. The game then goes straight into it after the sign-in,
/// and a popup that leads back to the editor takes the place of all that follows a win, a loss or a wish to
/// leave.
class LevelBuilderFeature : public BaseFeature, public IGameMode {
public:
    /// Raised when the player wants to go back to the editor. Whoever listens ends the game, but not inside
    /// the call.
    Event<> OnLeave;

    bool IsTestMode() const { return _isTestMode; }
    /// Chooses the level to play, before the sign-in has come to its end.
    void SetTestLevel(LevelData level, GameType gameType, bool isYinYang = false);
    /// Opens the level. The player of a test has all power-ups and needs no explanations.
    void GoToTestLevel();

    /// Finds the next level as it was saved, or with -1 the one before. None at the end.
    std::function<std::optional<LevelData>(int direction)> FindNeighbour;
    /// Plays the next level, or with -1 the one before. At the end it is the same one again.
    void PlayNeighbour(int direction);

    /// The game's own way to play such levels, whose clock and prizes the test has. Nobody gets the prizes.
    /// None where the level itself says how long it takes.
    const IGameMode* Original = nullptr;

    void ShowLeavePopup() { ShowPopup("Test play", true, false); }

    // The level that is being played:
    bool IsTest() const override { return true; }
    bool IsCoinRush() const override { return _gameType == GameType::Default && _level.IsCoinRush; }
    void LoadLevel(LevelLoaded onLoaded) override;
    std::string Title() const override { return "Test play"; }
    int Seconds() const override { return Original ? Original->Seconds() : _level.Time; }
    std::vector<Items> BoardRewards() const override {
        return Original ? Original->BoardRewards() : std::vector<Items>();
    }
    std::function<void()> OnWon() override;
    void OnStopped(size_t board, StoppedBy by) override;

private:
    void EquipPlayer();
    void ShowPopup(std::string title, bool showClose, bool showContinue);

    LevelData _level;
    GameType _gameType = GameType::Default;
    bool _isTestMode = false, _isYinYang = false;
};

/// Turns three pairs of plain tiles into yin and yang, as their event does. False when no board has enough.
bool AddYinYangTiles(LevelData& level, Random& random);

}  // namespace vantrel

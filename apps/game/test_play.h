#pragma once

#include <functional>
#include <optional>
#include <string>

#include "apps/game/session.h"
#include "engine/runtime/runtime.h"
#include "game/level/play/game_mode.h"
#include "game/level/play/gameplay_view.h"
#include "game/level/play/left_board.h"

namespace vantrel {

class GameplayController;
class GameplayFeature;

/// The whole game, in which a test plays levels of its own: faster than they last, and with touches like
/// those of a finger.
class TestPlay : public IGameMode {
public:
    enum class End { None, Won, Lost };

    /// `name` is that of the player's folder, which is emptied.
    explicit TestPlay(const std::string& name, GameType gameType = GameType::Default);

    void Begin(const LevelData& level);
    /// Leaves the level and goes on with it, as in the crown challenge.
    void ComeBack();
    /// The same after an update that has changed the level.
    void ComeBackTo(const LevelData& changed);
    /// Lets the player touch only so many tiles from now on.
    void LimitTouches(int count) { _touches = count; }
    /// Lets frames pass until something has happened. Throws after a minute, and says what did not come.
    void WaitFor(const std::string& what, const std::function<bool()>& hasCome);
    /// Until the player may touch something.
    void WaitForStart();
    void Frame();
    void Wait(float seconds);
    void Press(Vec2 place);

    GameplayController* Controller() const;
    GameplayView& View() const;
    End Ended() const { return _end; }
    /// Goes on after a loss: three tiles leave the rack.
    void Continue();

    void LoadLevel(LevelLoaded onLoaded) override { onLoaded(&_level); }
    std::string Title() const override { return "Test play"; }
    bool IsTest() const override { return true; }
    int Seconds() const override { return _level.Time; }
    const TapIntoItChallengeLevelState* LeftBoard() const override { return _isBack ? &_left : nullptr; }
    void OnLeftBoardLost() override { _isBoardLost = true; }
    /// Whether the board that was left could not come back.
    bool IsBoardLost() const { return _isBoardLost; }
    void SaveCurrentLevelState(const TapIntoItChallengeLevelState& board) override { _left = board; }
    void OnTouched() override { --_touches; }
    bool CanPayTouch() const override { return _touches > 0; }
    std::function<void()> OnWon() override {
        return [this] { _end = End::Won; };
    }
    void OnStopped(size_t, StoppedBy) override { _end = End::Lost; }
    void OnLost() override { ++_losses; }
    /// How many levels have counted as lost.
    int Losses() const { return _losses; }

    Runtime& Game() { return *_runtime; }

private:
    Options _options;
    LevelData _level;
    std::optional<Runtime> _runtime;
    std::optional<Session> _session;
    GameplayFeature* _gameplay = nullptr;
    End _end = End::None;
    TapIntoItChallengeLevelState _left;
    bool _isBack = false, _isBoardLost = false;
    int _touches = 0, _losses = 0;
};

}  // namespace vantrel

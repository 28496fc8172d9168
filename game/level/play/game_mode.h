#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <vector>

#include "game/ground/items/items.h"

namespace vantrel {

enum class StoppedBy;
struct LevelData;
class SceneObject;
struct GameplayTileData;
struct TapIntoItChallengeLevelState;

/// Brings the levels of one game type: it knows where they come from, and leads the player on when they end.
/// What else follows from a game type stands in `GameRules`.
class IGameMode {
public:
    using LevelLoaded = std::function<void(const LevelData*)>;

    virtual ~IGameMode() = default;

    /// Whether a level from the editor is tried.
    virtual bool IsTest() const { return false; }

    /// Whether this ordinary level is a rush for coins. That is known once it is loaded.
    virtual bool IsCoinRush() const { return false; }

    /// Loads the level to play. Calls back with none when there is nothing to play.
    virtual void LoadLevel(LevelLoaded onLoaded) = 0;
    /// Takes what a try costs: nothing can keep the player from playing the level any more.
    virtual void OnStarted() {}
    /// Shows what there is to know first. The tiles fall once the player has read it.
    virtual void Introduce(std::function<void()> onRead) { onRead(); }

    /// The name under which its plays are counted. Empty for the player's level on the main road.
    virtual std::string LevelName() const { return {}; }
    /// The title as a key of the texts, with "{0}" for the number of the player's level. None where the
    /// boards are counted in its place.
    virtual std::string Title() const { return {}; }
    /// The name of its screen's look; empty for the one that has the game type's name.
    virtual std::string Background() const { return {}; }
    /// The length of the countdown, where there is one.
    virtual int Seconds() const { return 0; }

    /// What passing each board brings, where it brings anything.
    virtual std::vector<Items> BoardRewards() const { return {}; }
    /// How many boards were passed before, and paid.
    virtual size_t PassedBoards() const { return 0; }

    /// The board that was left in the middle and goes on now, none when there is none.
    virtual const TapIntoItChallengeLevelState* LeftBoard() const { return nullptr; }
    /// Called when that board can't come back, since an update has changed it: what it has cost does.
    virtual void OnLeftBoardLost() {}
    /// Keeps the board as it is after each change, where leaving costs nothing: in the same save as what the
    /// change has cost or brought.
    virtual void SaveCurrentLevelState(const TapIntoItChallengeLevelState&) {}
    /// Takes the price of a touch, where touches cost something. What the player can't pay for stops the
    /// play, once the rack has come to rest.
    virtual void OnTouched() {}
    virtual bool CanPayTouch() const { return true; }

    /// Called when the player may take tiles, and when they may no more. What follows, such as the last
    /// tiles' burst, is no play.
    virtual void OnPlayBegan() {}
    virtual void OnPlayEnded() {}
    /// Called with the tile in the middle of a match, and what it looks like.
    virtual void OnTilesMatched(const GameplayTileData&, SceneObject& /*view*/) {}

    /// Called when the player gives the level up for the lobby, to which `leave` leads.
    virtual void OnLeaving(std::function<void()> leave) { leave(); }
    /// Saves the win at once. Gives back what comes when the last tiles have burst.
    [[nodiscard]] virtual std::function<void()> OnWon() = 0;
    /// Called when something has stopped the play on a board, counted from 0. Where there is no way on, the
    /// level is lost.
    virtual void OnStopped(size_t board, StoppedBy by) = 0;
    /// Called when the player has taken no way on, or begins the level anew. Not when they only leave it in
    /// the middle.
    virtual void OnLost() {}
};

}  // namespace vantrel

#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <vector>

#include "game/ground/items/items.h"

namespace vantrel {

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

    /// Tries a level from the editor.
    virtual bool IsTest() const { return false; }

    /// Among ordinary levels: this one is a rush for coins. That is known once it is loaded.
    virtual bool IsCoinRush() const { return false; }

    /// Calls back with none when there is nothing to play.
    virtual void LoadLevel(LevelLoaded onLoaded) = 0;
    /// Nothing can keep the player from playing it any more: what a try costs is taken now.
    virtual void OnStarted() {}
    /// The tiles fall once the player has read what there is to know first.
    virtual void Introduce(std::function<void()> onRead) { onRead(); }

    /// Under which its plays are counted. Empty for the player's level on the main road.
    virtual std::string LevelName() const { return {}; }
    /// A key of the texts, with "{0}" for the number of the player's level. None where the boards are counted
    /// in its place.
    virtual std::string Title() const { return {}; }
    /// The look of its screen; empty for the one that has the game type's name.
    virtual std::string Background() const { return {}; }
    /// Where there is a countdown.
    virtual int Seconds() const { return 0; }

    /// What passing each board brings, where it brings anything.
    virtual std::vector<Items> BoardRewards() const { return {}; }
    /// Before, and paid.
    virtual size_t PassedBoards() const { return 0; }

    /// A board that was left in the middle, and goes on now.
    virtual const TapIntoItChallengeLevelState* LeftBoard() const { return nullptr; }
    /// Where leaving costs nothing: the board as it is after each change, in the same save as what that has
    /// cost or brought.
    virtual void SaveCurrentLevelState(const TapIntoItChallengeLevelState&) {}
    /// Where touches cost something. What the player can't pay for ends the play, as if the time were up,
    /// once the rack has come to rest.
    virtual void OnTouched() {}
    virtual bool CanPayTouch() const { return true; }

    /// The player may take tiles, and may no more. What follows, such as the last tiles' burst, is no play.
    virtual void OnPlayBegan() {}
    virtual void OnPlayEnded() {}
    /// With the tile in the middle, and what it looks like.
    virtual void OnTilesMatched(const GameplayTileData&, SceneObject& /*view*/) {}

    /// The player gives it up for the lobby, to which `leave` leads.
    virtual void OnLeaving(std::function<void()> leave) { leave(); }
    /// The win is saved at once. Gives back what comes when the last tiles have burst.
    [[nodiscard]] virtual std::function<void()> OnWon() = 0;
    /// On which board, counted from 0; either the time or the room in the rack has run out.
    virtual void OnLost(size_t board, bool outOfTime) = 0;
};

}  // namespace vantrel

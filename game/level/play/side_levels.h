#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>

namespace vantrel {

struct LevelData;
class SceneObject;
struct GameplayTileData;
struct TapIntoItChallengeLevelState;

/// Levels beside the main road, such as the daily ones. They cost no life. Whoever brings them also takes
/// what they cost, pays what they bring, and leads the player on when they end.
class ISideLevels {
public:
    using LevelLoaded = std::function<void(const LevelData*)>;

    virtual ~ISideLevels() = default;

    /// Calls back with none when there is nothing to play.
    virtual void LoadLevel(LevelLoaded onLoaded) = 0;
    /// Nothing can keep the player from playing it any more.
    virtual void OnStarted() = 0;

    /// A key of the texts.
    virtual std::string Title() const = 0;
    /// 0 for levels without a countdown.
    virtual int Seconds() const = 0;
    /// Who runs out of time or of room has won as well.
    virtual bool IsAlwaysWon() const { return false; }

    /// Levels with a number are dealt alike each time; 0 leaves it to chance.
    virtual uint32_t DealNumber() const { return 0; }
    /// A board that was left in the middle, and goes on now.
    virtual const TapIntoItChallengeLevelState* LeftBoard() const { return nullptr; }
    /// A touch has taken a tile, and has left the board like this. False when the player can't pay for
    /// another one: that ends the play, as if the time were up.
    virtual bool OnTileTaken(const TapIntoItChallengeLevelState&) { return true; }

    /// The player may take tiles, and may no more. What follows, such as the last tiles' burst, is no play.
    virtual void OnPlayBegan() {}
    virtual void OnPlayEnded() {}
    /// With the tile in the middle, and what it looks like.
    virtual void OnTilesMatched(const GameplayTileData&, SceneObject& /*view*/) {}

    virtual void OnWon() = 0;
    /// On which board, counted from 0; either the time or the room in the rack has run out.
    virtual void OnLost(size_t board, bool outOfTime) = 0;
};

}  // namespace vantrel

#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace vantrel {

class BoardView;
class MatchController;
class ServiceResolver;
class TileItemView;
struct GameplayTileData;
struct Move;
using TilePtr = std::shared_ptr<GameplayTileData>;

/// The board that a family of special tiles plays on, and what it may ask of the level.
struct PlayedBoard {
    BoardView& board;
    MatchController& rack;
    ServiceResolver& services;
    /// Makes sure that what the player has taken so far can't be taken back any more.
    std::function<void()> seal;
    /// Whether nothing has ended the play, and the player need not wait for anything.
    std::function<bool()> isPlaying;
    /// Calls back once nothing will change any more before the player does something: the rack has come to
    /// rest, and no family is at work. Never inside the call, and no more when the play has made room for
    /// another one.
    std::function<void(std::function<void()>)> whenAtRest;
    /// Takes a tile into the rack, as a touch does. `next` come after it.
    std::function<void(TileItemView&, const std::vector<TilePtr>& next)> onPullConnectedItem;
    /// Tells that the player has opened a tile that holds others, and that stays out of the rack.
    std::function<void(const GameplayTileData&)> open;
    /// Tells that a touch has turned a face-down tile over, which stays out of the rack.
    std::function<void(const GameplayTileData&)> turn;
    /// Tells that a bomb has stopped the play, whatever the rack holds.
    std::function<void()> onBombExplode;
    /// Adds the time that the board grants, where the level has to be won in time.
    std::function<void()> onAddTime;
};

/// One family of special tiles. It lives as long as a play, and whatever it has planned ends with it. It
/// listens to the board and the rack by itself; what only the screen knows, the screen tells it.
class SpecialTiles {
public:
    virtual ~SpecialTiles() = default;

    /// Called when a board begins to fall or has just slid in, and the rack is empty.
    virtual void Prepare() {}
    /// Called when a board lies there and is about to be played.
    virtual void Initialize() {}
    /// Takes a touch. True when it meant something else than taking the tile.
    virtual bool OnTap(TileItemView&) { return false; }
    /// Called when the player has made a move: a tile has left the board for the rack.
    virtual void OnTaken(const Move&) {}
    /// Called when a bag is opened. That is a move too, but only for some families.
    virtual void OnOpened(const Move&) {}
    /// Called when a face-down tile is turned over, which is a move for yet others.
    virtual void OnTurned(const Move&) {}
    /// Called after a loss that was bought off.
    virtual void OnContinue() {}
    /// Whether touches and power-ups have to wait.
    virtual bool IsBusy() const { return false; }
    /// Whether it is about to change the board, or has something to show there. Touches need not wait for
    /// that, but the next board does, and whoever thinks that nothing leads on any more.
    virtual bool IsAtWork() const { return false; }
    /// Whether it is about to stop the play, and will say so in a moment.
    virtual bool IsStopping() const { return false; }
};

using SpecialTilesList = std::vector<std::unique_ptr<SpecialTiles>>;

}  // namespace vantrel

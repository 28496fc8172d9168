#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace vantrel {

class BoardView;
class MatchController;
class TileItemView;
struct GameplayTileData;
struct Move;
using TilePtr = std::shared_ptr<GameplayTileData>;

/// The board that a family of special tiles plays on, and what it may ask of the level.
struct PlayedBoard {
    BoardView& board;
    MatchController& rack;
    /// What the player has taken so far can't be taken back any more.
    std::function<void()> seal;
    /// Nothing has ended the play, and the player need not wait for anything.
    std::function<bool()> isPlaying;
    /// Nothing will change any more before the player does something: the rack has come to rest, and no
    /// family is at work.
    std::function<bool()> isAtRest;
    /// Takes a tile into the rack, as a touch does. These come next.
    std::function<void(TileItemView&, const std::vector<TilePtr>& next)> onPullConnectedItem;
    /// The player has opened a tile that holds others, and it stays out of the rack.
    std::function<void(const GameplayTileData&)> open;
    /// A touch has turned a face-down tile over, and it stays out of the rack.
    std::function<void(const GameplayTileData&)> turn;
    /// The level is lost, whatever the rack holds.
    std::function<void()> onBombExplode;
    /// As much as the board grants, where the level has to be won in time.
    std::function<void()> onAddTime;
};

/// One family of special tiles at play. It listens to the board and the rack by itself; what only the screen
/// knows, the screen tells it.
class SpecialTiles {
public:
    virtual ~SpecialTiles() = default;

    /// A board begins to fall or has just slid in, and the rack is empty.
    virtual void Prepare() {}
    /// A board lies there and is about to be played.
    virtual void Initialize() {}
    /// True when the touch meant something else than taking the tile.
    virtual bool OnTap(TileItemView&) { return false; }
    /// The player has made a move: a tile has left the board for the rack.
    virtual void OnTaken(const Move&) {}
    /// A bag is opened. That is a move too, but only for some families.
    virtual void OnOpened(const Move&) {}
    /// A face-down tile is turned over, which is a move for yet others.
    virtual void OnTurned(const Move&) {}
    /// After a loss that was bought off.
    virtual void OnContinue() {}
    /// Touches and power-ups have to wait.
    virtual bool IsBusy() const { return false; }
    /// It is about to change the board. Nobody has to wait for that, except whoever thinks that nothing leads
    /// on any more.
    virtual bool IsAtWork() const { return false; }
    /// It has lost the level, and will say so in a moment.
    virtual bool HasLost() const { return false; }
};

using SpecialTilesList = std::vector<std::unique_ptr<SpecialTiles>>;

}  // namespace vantrel

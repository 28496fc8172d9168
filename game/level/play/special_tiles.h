#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace vantrel {

class BoardView;
class MatchController;
class TileItemView;
struct GameplayTileData;
using TilePtr = std::shared_ptr<GameplayTileData>;

/// The board that a family of special tiles plays on, and what it may ask of the level.
struct PlayedBoard {
    BoardView& board;
    MatchController& rack;
    /// To be called when tiles have changed without having been taken. Of those that leave, the board tells.
    std::function<void()> onChange;
    /// Nothing has ended the play, and the player need not wait for anything.
    std::function<bool()> isPlaying;
    /// Takes a tile into the rack, as a touch does.
    std::function<void(TileItemView&)> take;
    /// The player has opened a tile that holds others, and it stays out of the rack.
    std::function<void(const GameplayTileData&)> open;
    /// A touch has turned a face-down tile over, and it stays out of the rack.
    std::function<void(const GameplayTileData&)> turn;
    /// The level is lost, whatever the rack holds.
    std::function<void()> lose;
    /// As much as the board grants, where the level has to be won in time.
    std::function<void()> addTime;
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
    /// The player has made a move: a tile has left the board for the rack, and the others that lay open when
    /// it did. What the move has uncovered is not among them.
    virtual void OnTaken(const GameplayTileData&, const std::vector<TilePtr>& /*open*/) {}
    /// A bag was opened. That is a move too, but only for some families.
    virtual void OnOpened(const GameplayTileData& /*bag*/, const std::vector<TilePtr>& /*open*/) {}
    /// A face-down tile was turned over, which is a move for yet others.
    virtual void OnTurned(const GameplayTileData&, const std::vector<TilePtr>& /*open*/) {}
    /// After a loss that was bought off.
    virtual void OnContinue() {}
    /// Touches and power-ups have to wait.
    virtual bool IsBusy() const { return false; }
};

using SpecialTilesList = std::vector<std::unique_ptr<SpecialTiles>>;

}  // namespace vantrel

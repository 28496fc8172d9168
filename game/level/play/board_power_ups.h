#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/ground/items/items.h"
#include "game/level/play/board_view.h"
#include "game/level/play/match_controller.h"
#include "game/level/play/shuffle_motion.h"

namespace vantrel {

struct WhirlingTile {
    TileItemView* tile;
    RadialMovementData way;
};

/// What the power-ups do: one step back, three out of the rack, the whole board anew, and a joker. A new one
/// is a row in board_power_ups.cpp.
class BoardPowerUps {
public:
    BoardPowerUps(BoardView& board, MatchController& rack) : _boardView(board), _matchController(rack) {}

    /// Takes a joker that has come out of nowhere into the rack.
    std::function<void(TileItemView&)> TakeJoker;

    /// Whether this power-up would do anything just now.
    bool CanUse(ItemType powerUp) const;
    void Use(ItemType powerUp, std::function<void()> onDone);

    /// Remembers where a taken tile lay. To be told before it leaves the board.
    void Remember(const TilePtr& tile) { _lastTiles.push_back({tile, tile->Position, tile->Layer}); }
    /// Forgets all taken tiles, which can't be undone any more.
    void Forget() { _lastTiles.clear(); }

    bool CanUndo() const;
    void Undo(std::function<void()> onDone);

    /// Whether three of them rest in the rack, and no match will take them away. Not while others leave it: a
    /// second quick tap was not meant to pay for three more.
    bool CanTakeThreeOut() const;
    void TakeThreeOut(std::function<void()> onDone);

    /// Whether the board can be shuffled. Not while the tile that fills the rack is on its way: the level
    /// would be lost before it helped. The same goes for a joker.
    bool CanShuffle() const;
    void Shuffle(std::function<void()> onDone);

    /// Whether two alike wait in the rack for a third one.
    bool CanCallJoker() const;
    void CallJoker(std::function<void()> onDone);

private:
    struct Taken {
        TilePtr tile;
        Vec2i position;
        int layer;
    };

    using Whirl = std::shared_ptr<std::vector<WhirlingTile>>;

    /// Whether a shuffle moves this tile. One that is just turning over stays.
    bool IsMovable(const TilePtr& tile) const;
    void Settle(const Whirl& whirl, std::function<void()> onDone);
    void Return(const TilePtr& tile, bool keepsLayer, std::function<void()> onDone);

    BoardView& _boardView;
    MatchController& _matchController;
    std::vector<Taken> _lastTiles;
    int _jokerId = 0;  ///< of the last one; those of the level's own tiles are above 0
};

}  // namespace vantrel

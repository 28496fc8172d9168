#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace vantrel {

class BoardView;
class MatchController;
class TileItemView;
struct GameplayTileData;

/// What a family of special tiles plays on.
struct PlayedBoard {
    BoardView& board;
    MatchController& rack;
    /// To be called when tiles have left or changed without having been taken.
    std::function<void()> onChange;
};

/// One family of special tiles at play. It listens to the board and the rack by itself; what only the screen
/// knows, the screen tells it.
class SpecialTiles {
public:
    virtual ~SpecialTiles() = default;

    /// A board lies there and is about to be played.
    virtual void Initialize() {}
    /// True when the touch meant something else than taking the tile.
    virtual bool OnTap(TileItemView&) { return false; }
    /// A tile has left the board for the rack.
    virtual void OnTaken(const GameplayTileData&) {}
};

using SpecialTilesList = std::vector<std::unique_ptr<SpecialTiles>>;

}  // namespace vantrel

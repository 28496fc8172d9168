#pragma once

#include "game/level/deal/tile_icons.h"
#include "game/level/levels/tile_board.h"
#include "game/level/play/tile_item_view.h"

namespace vantrel {

/// Shows the game's own tiles in popups and tools. They take touches, but leave them to whatever they lie on.
class TilePictures {
public:
    explicit TilePictures(SceneObject& somewhere);

    /// Makes a tile around the parent's place, in units of the board. What the deal would decide, its
    /// author's numbers do.
    TileItemView& Create(SceneObject& parent, const TilePtr& tile) const;
    /// Shows all tiles of a board, with their ropes, as large as the place allows.
    void Show(SceneObject& place, const TileBoard& board) const;
    /// Shows a kind of tile as one meets it: a belt with tiles on it, a rope between two.
    void Show(SceneObject& place, SpecialTileType kind) const;

private:
    GameplayTileIconsConfig _icons;
};

}  // namespace vantrel

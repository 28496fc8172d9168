#pragma once

#include "game/level/deal/tile_icons.h"
#include "game/level/play/tile_item_view.h"

namespace vantrel {

/// Destroys all that is below it.
void Clear(SceneObject& container);

/// The game's own tiles in an interface. They take touches, but leave them to whatever they lie on.
class TilePictures {
public:
    TilePictures(SceneObject& somewhere);

    /// Around the parent's place, in units of the board.
    TileItemView& Create(SceneObject& parent, const TilePtr& tile) const;
    /// A picture of a tile that lies nowhere, large enough for an interface in which a tile has that size.
    SceneObject& CreateSample(SceneObject& parent, const TileData& tile, float size) const;

private:
    void ShowCurtainIcons(TileItemView& view) const;
    void AddSprite(TileItemView& view, const char* sprite) const;

    GameplayTileIconsConfig _icons;
};

}  // namespace vantrel

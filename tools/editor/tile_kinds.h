#pragma once

#include <string>
#include <vector>

#include "game/level/levels/level_data.h"

namespace vantrel {

/// A kind of tile as the editor names it.
struct TileKind {
    SpecialTileType Type;
    const char* Name;
    const char* Sprite;  ///< for tiles that bring no look of their own
};
const std::vector<TileKind>& GetTileKinds();
const TileKind& GetTileKind(SpecialTileType type);
/// "Plain, Ice"
std::string DescribeTile(const TileData& tile);

/// A tile as it is when it is taken from the palette.
TileData MakeTile(SpecialTileType kind);
/// With effects as effects: files and the palette also know them as kinds.
TileData WithEffects(const TileData& tile);
/// It stays where it is when play shuffles the board.
bool IsFixedTile(const TileData& tile);
/// Only some kinds make sense in a pile, or under what can lie on a tile.
bool CanBeStacked(SpecialTileType kind);
std::vector<SpecialTileEffect> GetAllowedEffects(SpecialTileType kind);

}  // namespace vantrel

#pragma once

#include <string_view>

#include "game/levels/level_data.h"

namespace vantrel {

/// Makes a level out of its drawing in content/levels:
///
///     { "boards": [ { "icons": 4, "layers": [ [ ".oo.", "oooo", ".oo." ],
///                                             [ "o.o" ] ] } ] }
///
/// Layers lie on each other, the first one at the bottom, each centred on the board: one that is a tile narrower than the
/// layer below lies half a tile to the side, on four tiles at once. "o" is a tile; tiles with the same digit show the same
/// icon, and nothing else does. "icons" says how many icons the others are dealt from.
///
/// Throws, with a sentence, for a board that could never be cleared.
LevelData ReadLevelDrawing(std::string_view text);

}  // namespace vantrel

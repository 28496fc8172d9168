#pragma once

#include <string>
#include <string_view>

#include "game/level/levels/level_data.h"

namespace vantrel {

/// Makes a level out of its file in content/levels. Nearly all of them are drawings:
///
///     { "boards": [ { "icons": 4, "layers": [ [ "oo", "ooo", "o.o" ],
///                                             [ "o", "oo" ] ] } ] }
///
/// Each row is centred by itself: one that is a tile longer than the row above stands half a tile to the
/// side, as bricks do. Layers lie on each other, the first one at the bottom, and are centred too: two rows
/// of tiles on three rows cover the seams. "" is a row without tiles. "o" is a tile; tiles with the same
/// digit show the same icon, and nothing else does. "icons" says how many icons the others are dealt from.
///
/// Special tiles have marks of their own: "*" frozen, "f" a fire, "?" face down, "c" chained once and "C"
/// twice, "k" and "m" keys for the locks "L" and "M", "V" a curtain that hangs down over two rows. "B" is a
/// gong and "b" a mallet for it, "h" a hammer, "j" a frog that sleeps and "J" one that is awake, "s" a
/// switching tile, "p" a wrapped one, "w" one with water, "t" one with a bomb that allows "fuse" moves. Tiles
/// with an "x" hang on one rope, those with a "y" or a "z" on others.
///
/// "hard" is true for a hard level, which players are told before; what it pays is up to the server.
///
/// "water" says how many tiles get water besides, wherever chance puts it, for players who collect it.
///
/// "n" are night tiles around a lantern "N", which waits for "lantern" moves.
///
/// "+" is a joker, who needs no others like him.
///
/// "coinRush" makes the level a rush for "$" coins, "&" clovers and "!" hearts, and says for how many
/// seconds. For each of these kinds, a board is dealt from one icon more than "icons" says.
///
/// "O" is a big tile, which takes the place of two by two. "P" is a pile of "pile" tiles.
///
/// Three clocks "T" win "seconds", where there is a countdown.
///
/// "g" is a gift for whoever uncovers it within "gift" moves.
///
/// "G" is a bag that throws out "bag" tiles; "X" is a box that deals "box" tiles to the place below it.
///
/// A row of ">" or "<", or a column of "^" or "v", is a belt that carries "belt" tiles; "E" is an escalator,
/// two rows high, with "lift" tiles.
///
/// A level that no drawing can say is written as it is: the fields of `LevelData` that differ from a new one.
///
/// Throws, with a sentence, for a broken file and for a drawn board that could never be cleared.
LevelData ReadLevelFile(std::string_view text);

/// The text of the file that gives this level: a drawing whenever there is one.
std::string WriteLevelFile(const LevelData& level);

/// Gives each tile the layer on top of all those before it in the list that it overlaps.
void RecalculateLayers(SingleBoard& board);

}  // namespace vantrel

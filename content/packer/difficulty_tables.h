#pragma once

#include <string>

namespace vantrel {

/// Turns what a spreadsheet says about difficulty into settings. Whoever tunes the levels pastes its cells
/// into `DataParser` (the share of games that should be won at each level, and how far players may be from
/// it) and `EffectDataParser` (what follows for their boards). Gives the settings with both made into tables.
///
/// The first text has a column for each of 9 levels: the level, six bounds below the wanted share from the
/// lowest on, the share, and six bounds above it. The second has a row for each skill from -5 to 5, with the
/// weights of -6 to 6 kinds of icons more. Throws, with a sentence, when cells are missing.
std::string ImportDifficultyTables(const std::string& settings);

}  // namespace vantrel

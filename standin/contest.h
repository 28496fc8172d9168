#pragma once

#include <cstdint>

#include "engine/records/value.h"

namespace vantrel {

// The weekly contest of the game's own server: who wins the most levels between two Mondays. A group of
// made-up gardeners plays along, each at a pace of its own.

/// Notes levels that the player has won, each in the week of its own time.
void CountWonLevels(Value& player, const Value& entries, int64_t nowMs);
/// The contest that has ended and whose prize still waits, else the one that is on.
Value WeeklyBoard(const Value& player, int64_t nowMs);
/// The prize of the ended contest is taken.
void EndContest(Value& player, int64_t nowMs);

}  // namespace vantrel

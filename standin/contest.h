#pragma once

#include <cstdint>
#include <string_view>

#include "engine/records/value.h"

namespace vantrel {

// The contests of the game's own server. A group of made-up gardeners plays along, each at a pace of its own.

// The weekly contest: who wins the most levels between two Mondays.

/// Notes levels that the player has won, each once and in the week of its own time.
void CountWonLevels(Value& player, const Value& entries, int64_t nowMs);
/// The board of the contest that has ended and whose prize still waits, else of the one that is on. It is
/// empty before the player has won a level.
Value WeeklyBoard(const Value& player, int64_t nowMs);
/// Ends a contest whose prize has been taken.
void EndContest(Value& player, int64_t nowMs);

/// The board of those who have come farthest, in the world or in the player's country.
Value AllTimeBoard(const Value& player, bool isCountry);
/// The profile of one of the made-up gardeners; none for any other id.
Value RivalProfile(std::string_view userId);

// The timed run: who clears the level of a cycle fastest. `cycleEnd` is that of the cycle that is on.

void NoteRun(Value& player, int64_t time, int64_t cycleEnd, int64_t nowMs);
/// The board of the player's last run until its prize is taken, else that of the run that is on.
Value RunBoard(const Value& player, int64_t cycleEnd, int64_t nowMs);
void EndRun(Value& player, int64_t nowMs);

}  // namespace vantrel

#pragma once

#include <string>

#include "game/people/ranks/leaderboard_records.h"

namespace vantrel {

class Random;

/// The rules of the dragonfly race. Times are milliseconds, and the shorter one is better. Places in lists
/// count from 0.
namespace TimedRun {

/// A time as a text: "01:23.46"; whole hours do not show.
std::string TimeToString(int time);

/// A player's place on a board; the board's length for somebody who is not on it.
size_t GetPlayerPosition(const PlayerScores& board, const std::string& userId);

/// The board as it was when the player still had this time, and everybody else as now. The player's climb
/// begins there. The same board when the new time has not brought a better place.
PlayerScores BoardBefore(const PlayerScores& board, const std::string& userId, int oldTime);

/// A believable time for a guest, some seconds slower than the player before.
int GuestTime(const PlayerScore* before, Random& random);

/// The number of the level for a race, the same for all players. `cycleEnd` in Unix milliseconds.
int LevelOf(int64_t cycleEnd, int levelsAmount);

}  // namespace TimedRun

}  // namespace vantrel

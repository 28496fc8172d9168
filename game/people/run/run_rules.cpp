/*
 * Pure calculations for the timed race, from the text of a time to the level of a cycle. Nothing
 * is kept between calls, and boards are expected with the lowest score first.
 */
#include "game/people/run/run_rules.h"

#include <algorithm>
#include <chrono>
#include <cstdio>

#include "engine/base/random.h"

namespace vantrel::TimedRun {

std::string TimeToString(int time) {
    // To the nearest hundredth, or the even one of two, but never up to the next second.
    const int thousandths = time % 1000;
    // 83,456 leaves 456: 45 hundredths and a rest of 6, so 46 is shown.
    int hundredths = thousandths / 10;
    const int rest = thousandths % 10;
    if (rest > 5 || (rest == 5 && hundredths % 2 == 1)) hundredths = std::min(hundredths + 1, 99);
    char text[16];
    std::snprintf(text, sizeof text, "%02d:%02d.%02d", time / 60'000 % 60, time / 1000 % 60, hundredths);
    return text;
}

size_t GetPlayerPosition(const PlayerScores& board, const std::string& userId) {
    const auto found = std::ranges::find(board, userId, &PlayerScore::userId);
    return static_cast<size_t>(found - board.begin());
}

PlayerScores BoardBefore(const PlayerScores& board, const std::string& userId, int oldTime) {
    const size_t place = GetPlayerPosition(board, userId);
    if (place == board.size() || board[place].score >= oldTime) return board;
    PlayerScores before = board;
    PlayerScore player = before[place];
    player.score = oldTime;
    before.erase(before.begin() + static_cast<std::ptrdiff_t>(place));
    // Among equal scores the player goes first.
    const auto slower =
        std::ranges::find_if(before, [&](const PlayerScore& score) { return score.score >= oldTime; });
    // The index is counted without the player, so equality means the same place as now, and the
    // board keeps the new time.
    if (static_cast<size_t>(slower - before.begin()) == place) return board;
    before.insert(slower, std::move(player));
    return before;
}

int GuestTime(const PlayerScore* before, Random& random) {
    constexpr int shortestGap = 5000, longestGap = 15000;
    return before ? before->score + random.Range(shortestGap, longestGap) : 0;
}

int LevelOf(int64_t cycleEnd, int levelsAmount) {
    using namespace std::chrono;
    // Days are cut in UTC, so the player's time zone does not matter.
    const sys_days day = floor<days>(sys_time<milliseconds>(milliseconds(cycleEnd)));
    const sys_days newYear = year_month_day(day).year() / January / 1;
    const auto dayOfYear = (day - newYear).count() + 1;
    // Day 32 with 30 levels gives 32 % 30 + 1 = 3; the max prevents a division by 0.
    return static_cast<int>(dayOfYear % std::max(levelsAmount, 1)) + 1;
}

}  // namespace vantrel::TimedRun

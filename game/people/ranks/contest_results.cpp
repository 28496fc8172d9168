#include "game/people/ranks/contest_results.h"

#include <algorithm>

namespace vantrel {

std::vector<ContestResult> ResultsOf(const PlayerScores& board, size_t playersPlace,
                                     const std::function<int(const PlayerScore* before)>& guestScore) {
    std::vector<ContestResult> results;
    const size_t last = playersPlace < board.size() ? std::max<size_t>(playersPlace, 3) : 3;
    for (const size_t place : {size_t{0}, size_t{1}, size_t{2}, last}) {
        ContestResult result{.place = place, .player = {}};
        if (place < board.size())
            result.player = board[place];
        else
            result.player.score = guestScore(results.empty() ? nullptr : &results.back().player);
        results.push_back(std::move(result));
    }
    return results;
}

int WeeklyGuestScore(const PlayerScore* before) { return before ? std::max(before->score - 1, 1) : 1; }

}  // namespace vantrel

#include "game/people/ranks/contest_results.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/records/record_reader.h"

namespace vantrel {

namespace {

std::vector<ItemGameContent> PrizeOf(const std::vector<WeeklyLeaderboardRankReward>& prizes, size_t place) {
    const auto prize = std::ranges::find_if(
        prizes, [place](const auto& candidate) { return candidate.minRank >= static_cast<int>(place); });
    return prize == prizes.end() ? std::vector<ItemGameContent>() : prize->reward;
}

}  // namespace

std::optional<std::vector<WeeklyLeaderboardRankReward>> ReadPrizes(const Value& sent) {
    if (sent.IsNone()) return std::nullopt;
    std::vector<WeeklyLeaderboardRankReward> prizes;
    RecordReader reader(TypeOf<std::vector<WeeklyLeaderboardRankReward>>(), &prizes);
    if (reader.Replay(sent)) return prizes;
    LogError("invalid contest prizes", reader.Error());
    return std::nullopt;
}

Items RewardForPlace(const std::vector<WeeklyLeaderboardRankReward>& prizes, size_t place) {
    return FromGameContentItems(PrizeOf(prizes, place));
}

bool ContestEnd::IsRewardKnown() const { return AreAllKnown(PrizeOf(prizes, place + 1)); }

std::vector<ResultPlayerScore> PrepareResultRecords(
    const ContestEnd& end, const std::function<int(const PlayerScore* before)>& guestScore) {
    constexpr size_t podium = 3;
    const PlayerScores& board = end.leaderboard;
    std::vector<ResultPlayerScore> results;
    const size_t last = end.place < board.size() ? std::max(end.place, podium) : podium;
    for (const size_t place : {size_t{0}, size_t{1}, size_t{2}, last}) {
        ResultPlayerScore result{.place = place, .player = {}, .prize = {}};
        if (place < podium) result.prize = RewardForPlace(end.prizes, place + 1);
        if (place < board.size())
            result.player = board[place];
        else
            result.player.score = guestScore(results.empty() ? nullptr : &results.back().player);
        results.push_back(std::move(result));
    }
    return results;
}

const PlayerScore* WhoOvertook(const std::string& userId, const PlayerScores& before,
                               const PlayerScores& now) {
    const auto find = [](const PlayerScores& board, const std::string& player) {
        return std::ranges::find(board, player, &PlayerScore::userId);
    };
    const auto oldPlace = find(before, userId), newPlace = find(now, userId);
    if (oldPlace == before.end() || newPlace == now.end()) return nullptr;
    for (auto other = newPlace; other != now.begin();) {
        --other;
        if (find(before, other->userId) > oldPlace) return &*other;
    }
    return nullptr;
}

int WeeklyGuestScore(const PlayerScore* before) { return before ? std::max(before->score - 1, 1) : 1; }

}  // namespace vantrel

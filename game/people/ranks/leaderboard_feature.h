#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "game/people/ranks/leaderboard_records.h"

namespace vantrel {

struct PlayerScore {
    std::string userId;
    int score = 0;
    std::string name, avatarName;
};
BOOST_DESCRIBE_STRUCT(PlayerScore, (), (userId, score, name, avatarName))

struct LeaderboardResponse {
    std::string status;   ///< "ongoing" or "ended"
    std::string channel;  ///< names the contest
    int64_t endsInMs = 0;
    std::vector<PlayerScore> leaderboard;
    std::optional<std::vector<WeeklyLeaderboardRankReward>> rankRewards;

    bool StatusEnded() const { return status == "ended"; }
};
BOOST_DESCRIBE_STRUCT(LeaderboardResponse, (), (status, channel, endsInMs, leaderboard, rankRewards))

class AblyService;
/// Listens to the changes of a board that is still on.
Subscription FollowBoard(AblyService& realtime, const LeaderboardResponse& board, const std::string& logName,
                         std::function<void(std::vector<PlayerScore>)> onChange);

/// The prize for a place, counted from 1. The server may name it with the board; else the usual prizes hold.
Items PrizeFor(size_t place, const LeaderboardResponse* board,
               const std::vector<WeeklyLeaderboardRankReward>* usual);

struct CompletedLevel {
    int64_t timestamp = 0;
    int level = 0;
};
BOOST_DESCRIBE_STRUCT(CompletedLevel, (), (timestamp, level))

struct CompletedLevelsData {
    std::vector<CompletedLevel> completedLevels;
};
BOOST_DESCRIBE_STRUCT(CompletedLevelsData, (), (completedLevels))

/// The weekly contest. It tells the server of every level won, also of those won without a connection, and
/// pays the prize when a week is over.
class LeaderboardFeature : public BaseFeature {
public:
    Event<> OnLeaderboardUpdated;

    bool IsActive() const;
    void FetchWeeklyLeaderboard();
    /// None until it has arrived.
    const LeaderboardResponse* Weekly() const { return _weekly ? &*_weekly : nullptr; }
    int64_t SecondsLeft() const;
    bool IsMe(const PlayerScore& score) const;
    Items GetRewardForPosition(int position) const;

    /// The prize of the week that is over, once.
    void ClaimReward();

    void Dispose() override;

protected:
    void Initialize() override;

private:
    void TryUpdateScore(int level);
    void PostCompletedLevels();
    void StoreCompletedLevels();
    void TellWhoOvertakes(const std::vector<PlayerScore>& scores) const;
    void ShowRewardPopup();

    std::optional<LeaderboardResponse> _weekly;
    int64_t _endsAt = 0;
    CompletedLevelsData _completedLevels;
    bool _isPosting = false;
    Subscription _news;
};

}  // namespace vantrel

#pragma once

#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "engine/records/entry_by_entry.h"
#include "engine/records/value.h"
#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct WeeklyLeaderboardRankReward {
    int minRank = 0;  ///< the last place that gets it
    std::vector<ItemGameContent> reward;

    static constexpr FieldNote fieldNotes[] = {{"minRank", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(WeeklyLeaderboardRankReward, (), (minRank, reward))

/// A score, whatever the server says: a fraction is cut off, and what is no number counts as 0.
class SentScore {
public:
    SentScore(int score = 0) : _sent(score) {}
    operator int() const {
        constexpr int most = std::numeric_limits<int>::max();
        const double score = _sent.Number();
        return score >= most ? most : score > 0 ? static_cast<int>(score) : 0;
    }

private:
    Value _sent;  ///< which is read and written in its place
};
template <>
struct CustomType<SentScore> : CustomType<Value> {};

struct PlayerScore {
    std::string userId;
    SentScore score;
};
BOOST_DESCRIBE_STRUCT(PlayerScore, (), (userId, score))

/// The rows of a board. One that makes no sense keeps its place: or all behind it would move up, and get the
/// prizes of others.
struct PlayerScores : EntryByEntry<PlayerScore> {
    using EntryByEntry::EntryByEntry;
    void LeaveOutLast() {}
};
template <>
struct detail::IsList<PlayerScores> : std::true_type {};

/// A board as the server sends it, the best player first.
struct LeaderboardResponse {
    std::string status;   ///< "ongoing" or "ended"
    std::string channel;  ///< names the contest
    int64_t endsInMs = 0;
    /// None for an answer without a list, which is not an empty one.
    std::optional<PlayerScores> leaderboard;
    Value rankRewards;  ///< see `ReadPrizes`

    /// The end may have passed.
    static constexpr FieldNote fieldNotes[] = {{.field = "endsInMs", .least = -1'000'000'000'000'000'000}};

    bool StatusEnded() const { return status == "ended"; }
    bool IsOngoing() const { return status == "ongoing"; }
};
BOOST_DESCRIBE_STRUCT(LeaderboardResponse, (), (status, channel, endsInMs, leaderboard, rankRewards))

struct WeeklyLeaderboardContent : BaseGameContentFeature {
    int size = 0;
    std::vector<WeeklyLeaderboardRankReward> rankRewards;
};
BOOST_DESCRIBE_STRUCT(WeeklyLeaderboardContent, (BaseGameContentFeature), (size, rankRewards))

/// The mark that the rules have been shown in the cycle that ends then.
struct WeeklyLeaderboardShowInfoPopupData {
    int64_t expiresAt = 0;
    bool shown = false;
};
BOOST_DESCRIBE_STRUCT(WeeklyLeaderboardShowInfoPopupData, (), (expiresAt, shown))

/// The weekly contest's part of the player's record.
struct LeaderboardRecord {
    WeeklyLeaderboardShowInfoPopupData weeklyLeaderboardShowInfoPopupData;
    std::string claimedContest;  ///< those whose prizes are paid already, a line for each
};
BOOST_DESCRIBE_STRUCT(LeaderboardRecord, (), (weeklyLeaderboardShowInfoPopupData, claimedContest))

/// The weekly contest's part of the server's settings.
struct LeaderboardSettings {
    FeatureData<WeeklyLeaderboardContent> weeklyLeaderboard;
};
BOOST_DESCRIBE_STRUCT(LeaderboardSettings, (), (weeklyLeaderboard))

}  // namespace vantrel

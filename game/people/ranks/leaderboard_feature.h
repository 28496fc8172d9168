#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/core/config.h"
#include "game/people/ranks/contest_feature.h"
#include "game/player/content/content_cycle.h"

namespace vantrel {

class Preferences;

struct CompletedLevel {
    int64_t timestamp = 0;
    int level = 0;
};
BOOST_DESCRIBE_STRUCT(CompletedLevel, (), (timestamp, level))

/// A win that the server has not heard of yet. It waits until its player is signed in.
struct UnsentLevel : CompletedLevel {
    std::string userId;  ///< empty in what earlier versions have kept
};
BOOST_DESCRIBE_STRUCT(UnsentLevel, (CompletedLevel), (userId))

struct CompletedLevelsData {
    std::vector<UnsentLevel> completedLevels;

    static constexpr FieldNote fieldNotes[] = {{.field = "completedLevels", .most = 1'000'000}};
};
BOOST_DESCRIBE_STRUCT(CompletedLevelsData, (), (completedLevels))

enum class LeaderboardType { World, Country };

/// Whether a build has the weekly contest.
struct LeaderboardFeatureConfig : BaseFeatureConfig {};
BOOST_DESCRIBE_STRUCT(LeaderboardFeatureConfig, (BaseFeatureConfig), ())

/// The weekly contest, and the boards of all time. It tells the server of every level won, also of those won
/// without a connection.
class LeaderboardFeature : public ContestFeature {
public:
    explicit LeaderboardFeature(Preferences& preferences)
        : ContestFeature({.board = "levels-completed-times/weekly",
                          .claim = "levels-completed-times/weekly/claim-reward",
                          .name = "Weekly"}),
          _preferences(preferences) {}

    bool IsActive() const;
    /// Whether the server has not answered when it was asked last.
    bool IsOutOfReach() const { return _isOutOfReach; }
    /// How long it is until the server's next contest; 0 when it has not said.
    int64_t TimeLeft() const;
    /// How long it is until the contest ends that the player is in, else until the next one begins.
    int64_t GetEndTime() const;

    /// Asks for the players of the whole world, or of the player's country.
    void FetchLeaderboard(LeaderboardType type,
                          std::function<void(LeaderboardType, const Result&)> onComplete);
    /// The players of the last board that came.
    const PlayerScores& GlobalPlayerScores() const { return _globalPlayerScores; }

    void ShowPopup();
    void ShowRewardPopup();
    void ShowInfoPopup();
    void ShowInfoPopupOnceACycle();

protected:
    void Initialize() override;
    std::string PaidContests() const override;
    void SetPaidContests(const std::string& names) override;
    const std::vector<WeeklyLeaderboardRankReward>* UsualPrizes() const override;
    void OnPaid(const ContestEnd& end) override;
    void OnNoBoard(bool isOutOfReach) override;
    void OnBoardArrived() override { _isOutOfReach = false; }
    void OnScoresChanging(PlayerScores& scores) override;

private:
    int64_t CycleEnd() const;
    void FollowCycle();
    void TryUpdateScore(int level);
    void PostCompletedLevels();
    void StoreCompletedLevels();
    void TellWhoOvertakes(const PlayerScores& scores) const;

    Preferences& _preferences;
    PlayerScores _globalPlayerScores;
    CompletedLevelsData _completedLevels;
    ContentCycle _cycle;
    bool _isEnabled = true, _isPosting = false, _isOutOfReach = false;
};

}  // namespace vantrel

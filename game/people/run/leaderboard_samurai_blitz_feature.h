#pragma once

#include <optional>

#include "game/people/ranks/contest_feature.h"

namespace vantrel {

class Preferences;

/// The dragonfly race's board: asks the server who is how fast, and tells it the player's own times.
class LeaderboardSamuraiBlitzFeature : public ContestFeature {
public:
    explicit LeaderboardSamuraiBlitzFeature(Preferences& preferences)
        : ContestFeature({.board = "samurai-blitz/leaderboard/v2",
                          .claim = "samurai-blitz/claim-reward",
                          .name = "SB",
                          .endsWithoutPlayers = false}),
          _preferences(preferences) {}

    /// Raised when the server could not be asked for the board, or told of a time.
    Event<> OnOutOfReach;

    /// Asks for the board. Comes to nothing while its changes come by themselves.
    void Fetch() override;
    /// Tells the server of a run that was finished. Comes to nothing once the board has ended.
    void UpdateScore(int time);
    /// Whether the server has heard of this time last, or is about to.
    bool HasTold(int time) const { return _toldTime == time; }

    /// The board with the player where they last saw themselves, when they have become better since.
    PlayerScores SeenLeaderboard() const;
    void UpdateCurrentPlayerResult();

    void ShowRewardPopup() const;

protected:
    std::string PaidContests() const override;
    void SetPaidContests(const std::string& names) override;
    const std::vector<WeeklyLeaderboardRankReward>* UsualPrizes() const override;
    void OnPaid(const ContestEnd& end) override;
    void OnNoBoard(bool isOutOfReach) override;
    void OnBoardArrived() override;

private:
    void CompleteAnswer(LeaderboardResponse& answer) const;

    Preferences& _preferences;
    int _toldTime = 0;
    std::string _seenBoard;
    std::optional<int> _seenTime;  ///< on that board
};

}  // namespace vantrel

#pragma once

#include <memory>
#include <optional>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "framework/net/http_service.h"
#include "game/people/run/run_rules.h"

namespace vantrel {

class Timer;

/// The dragonfly race's board: asks the server who is how fast, and tells it the player's own times.
class LeaderboardSamuraiBlitzFeature : public BaseFeature {
public:
    /// After each answer of the server.
    Event<> OnLeaderboardUpdated;

    void Fetch();
    /// Tells the server of a run that was finished. Comes to nothing once the board has ended.
    void UpdateScore(int time);
    /// The prize of the ended board has been paid; the next board may come.
    void ClaimReward();

    /// None until it has arrived.
    const LeaderboardResponse* Board() const { return _board ? &*_board : nullptr; }
    bool IsLeaderboardEnded() const { return _board && _board->StatusEnded(); }
    bool IsMe(const PlayerScore& score) const;
    /// Counted from 0; the size of a full board for somebody without a time.
    size_t GetCurrentPlayerPosition() const;

    /// With the player where they last saw themselves, when they have become better since.
    TimedRun::Scores SeenLeaderboard() const;
    void MarkAsSeen();

    void Dispose() override;

private:
    void Take(const APIResponse<std::optional<LeaderboardResponse>>& response);
    const std::string& UserId() const;

    std::optional<LeaderboardResponse> _board;
    std::optional<int> _seenTime;
    std::shared_ptr<Timer> _timer;  ///< until the board ends
    Subscription _news;
};

}  // namespace vantrel

#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/net/http_service.h"
#include "game/ground/items/items.h"
#include "game/people/ranks/leaderboard_records.h"

namespace vantrel {

class PopupControllerCore;
class Timer;

/// A contest on a board of the server's. It follows the board while the others climb, finds the player on it
/// and pays the prize when it has ended: once, however often the server comes back with the same board.
class ContestFeature : public BaseFeature {
public:
    /// After each answer of the server, and whenever others have moved.
    Event<> OnLeaderboardUpdated;

    virtual void Fetch();
    /// None until it has arrived.
    const LeaderboardResponse* Board() const { return _board ? &*_board : nullptr; }
    bool IsLeaderboardEnded() const { return _board && _board->StatusEnded(); }
    /// The board has ended, and the player has not been paid.
    bool IsPrizeWaiting() const { return IsLeaderboardEnded() && !IsPrizePaid(); }
    /// Until the board ends.
    int64_t SecondsLeft() const;
    bool IsMe(const PlayerScore& score) const;
    /// Counted from 0, and behind all prizes for somebody who is not on the board.
    virtual size_t GetCurrentPlayerPosition() const;
    /// For a place counted from 1. The server may name the prizes with the board; else the usual ones hold.
    Items GetRewardForPosition(size_t place) const;
    /// Pays the prize of the board that has ended, and tells the server, so that the next one can come.
    void ClaimReward();
    /// For testers: as if the board had ended now and nobody had been paid. Fails without one.
    void EndNow();

    void Dispose() override;

protected:
    /// Paths on the leaderboard server, and the name for the log.
    struct Contest {
        const char *board, *claim, *name;
    };
    explicit ContestFeature(const Contest& contest) : _contest(contest) {}

    using Answer = APIResponse<std::optional<LeaderboardResponse>>;
    void Take(const Answer& response);
    /// Asks once for all whom nobody has asked for yet.
    void FetchProfiles(const PlayerScores& scores) const;
    const std::string& UserId() const;

    /// The name of the contest whose prize was paid last. It is kept where the game is saved.
    virtual std::string PaidContest() const = 0;
    virtual void SetPaidContest(const std::string& name) = 0;
    virtual const std::vector<WeeklyLeaderboardRankReward>* UsualPrizes() const = 0;
    /// In the same save as the prize.
    virtual void OnPaid(const Items&) {}
    /// A server that answers may still have no board.
    virtual void OnNoBoard(bool /*isOutOfReach*/) {}
    virtual void OnBoardArrived() {}
    /// Before the board changes.
    virtual void OnScoresChanging(PlayerScores&) {}
    void Forget();
    /// Over all other popups. The player has to take it.
    void ShowContestReward(std::shared_ptr<PopupControllerCore> popup) const;

private:
    bool IsPrizePaid() const;
    void FollowBoard();

    const Contest _contest;
    std::optional<LeaderboardResponse> _board;
    int64_t _endsAt = 0;
    std::string _claimedAgain;      ///< a contest; once, as the server may need its time for the next one
    std::shared_ptr<Timer> _timer;  ///< until the board ends
    Subscription _news;
};

}  // namespace vantrel

#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/net/http_service.h"
#include "game/ground/items/items.h"
#include "game/people/ranks/contest_results.h"
#include "game/player/content/content_cycle.h"

namespace vantrel {

class PopupControllerCore;
class Timer;

/// A contest on a board of the server's. It follows the board while the others climb, and finds the player on
/// it. An end waits until the player has seen it, also when the server has gone or has another board by then.
///
/// What was taken is noted in the same save as its prize, so that nothing is paid twice. The server goes on
/// naming an end until it hears that the player has taken it, and is told whenever it does.
class ContestFeature : public BaseFeature {
public:
    /// Raised after each answer of the server, and whenever others have moved.
    Event<> OnLeaderboardUpdated;

    virtual void Fetch();
    /// The board, none until it has arrived.
    const LeaderboardResponse* Board() const {
        return _leaderboardResponse ? &*_leaderboardResponse : nullptr;
    }
    /// The players on the board, nobody while there is none.
    const PlayerScores& Scores() const;
    bool IsLeaderboardEnded() const { return _leaderboardResponse && _leaderboardResponse->StatusEnded(); }
    /// Whether it is known to have ended at that time or later.
    bool HasEndedSince(int64_t time) const { return IsLeaderboardEnded() && _endsAt >= time; }
    /// The end of a contest that the player has not seen yet, with a prize or without one. None when nothing
    /// waits.
    const ContestEnd* WaitingEnd() const { return _end ? &*_end : nullptr; }
    /// Whether it has ended with a prize that only a newer game knows. The server keeps it until that one
    /// comes.
    bool IsPrizeUnknown() const { return IsLeaderboardEnded() && !EndOfBoard().IsRewardKnown(); }
    /// How long the board still lasts.
    int64_t SecondsLeft() const;
    bool IsMe(const PlayerScore& score) const;
    /// The player's place, counted from 0. A player who is not on the board is behind all prizes.
    size_t GetCurrentPlayerPosition() const;
    /// The prize of a place, counted from 1. The server may name the prizes with the board; else the usual
    /// ones hold.
    Items GetRewardForPosition(size_t place) const;
    /// Pays what an end has brought, if it still waits, and asks for the next board.
    void Pay(ContestEnd end);
    /// Tells the server that the player has seen the end, so that the next contest can come. False when it
    /// can't be told before the board has come once more, as after a failure.
    bool ClaimReward();
    /// Acts as if the board had ended now and nobody had been paid. Fails without one. For testers.
    void EndNow();

    void Dispose() override;

protected:
    struct Contest {
        const char *board, *claim;       ///< paths on the leaderboard server
        const char* name;                ///< for the log
        bool endsWithoutPlayers = true;  ///< whether the end is shown even if nobody took part
    };
    explicit ContestFeature(const Contest& contest) : _contest(contest) {}

    using Answer = APIResponse<std::optional<LeaderboardResponse>>;
    /// Numbers the requests for the board, whose answers may come in another order.
    int NextRequest() { return ++_lastRequest; }
    void Take(const Answer& response, int request);
    /// Asks for the board again, with a growing backoff.
    void RetryLater();
    /// Whether the server sends each change of the board by itself.
    bool IsListening() const { return _isListening; }
    void StopListening();
    /// Asks for the profiles of players for whom nobody has asked yet.
    void FetchProfiles(const PlayerScores& scores) const;
    const std::string& UserId() const;

    /// The contests whose ends the players of this device have taken, a line for each. They are kept where
    /// the game is saved.
    virtual std::string PaidContests() const = 0;
    virtual void SetPaidContests(const std::string& names) = 0;
    virtual const std::vector<WeeklyLeaderboardRankReward>* UsualPrizes() const = 0;
    /// Called in the same save as the prize.
    virtual void OnPaid(const ContestEnd&) {}
    /// Called when there is no board. A server that answers may still have none.
    virtual void OnNoBoard(bool /*isOutOfReach*/) {}
    virtual void OnBoardArrived() {}
    /// Called before the board changes.
    virtual void OnScoresChanging(PlayerScores&) {}
    void ForgetBoard();
    /// Shows the end of the contest over all other popups. The player has to take it.
    void ShowContestReward(std::shared_ptr<PopupControllerCore> popup) const;

private:
    std::string NameOf(const std::string& channel) const;
    bool IsTaken(const std::string& contest, bool hasPrize) const;
    void SetMark(const std::string& contest, const std::string& mark);
    void FreeNames();
    /// The board's own, else the usual ones.
    const std::vector<WeeklyLeaderboardRankReward>& Prizes() const;
    ContestEnd EndOfBoard() const;
    void KeepEnd();
    void FollowBoard();
    void StopFollowing();

    const Contest _contest;
    int _lastRequest = 0, _lastAnswered = 0;
    std::optional<LeaderboardResponse> _leaderboardResponse;
    std::optional<std::vector<WeeklyLeaderboardRankReward>> _ownPrizes;  ///< that came with the board
    int64_t _endsAt = 0;             ///< of the board; 0 when it had ended before the game knew of it
    std::optional<ContestEnd> _end;  ///< the one that waits for the player
    /// The names under which the server may still come back with that end: its own, or none. Each goes when
    /// another contest bears it.
    std::vector<std::string> _endsNames;
    /// The contest whose end the server has heard of last. It may still name that one until the next begins.
    std::string _told;
    int _firstToKnow = 0;  ///< the first request for the board that is answered with that in mind
    float _backoff = ContentCycle::FirstWait;  ///< with a server that is late with the end
    std::shared_ptr<Timer> _timer;             ///< until the board ends
    Subscription _news, _reconnection;
    bool _isListening = false;
};

}  // namespace vantrel

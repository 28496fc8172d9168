#include "game/people/ranks/contest_feature.h"

#include <algorithm>
#include <limits>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "engine/base/contains.h"
#include "framework/core/debugger.h"
#include "framework/flow/timer_service.h"
#include "framework/net/http_service.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/states/state_ids.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/player/login/login_service.h"
#include "game/player/realtime/ably_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

struct LeaderboardUpdate {
    std::optional<PlayerScores> leaderboard;
};
BOOST_DESCRIBE_STRUCT(LeaderboardUpdate, (), (leaderboard))

struct ClaimRewardRequestData {};
BOOST_DESCRIBE_STRUCT(ClaimRewardRequestData, (), ())

/// A contest may come without a name. There is never more than one of them: the mark that it is paid goes
/// when a board arrives that is still on.
constexpr char Nameless[] = "nameless";

std::vector<std::string> Lines(const std::string& text) {
    std::vector<std::string> lines;
    std::istringstream stream(text);
    for (std::string line; std::getline(stream, line);) lines.push_back(line);
    return lines;
}

}  // namespace

/// Names the player as well: another one on this device may have a place in the same contest.
std::string ContestFeature::NameOf(const LeaderboardResponse& board) const {
    return (board.channel.empty() ? Nameless : board.channel) + "/" + UserId();
}

/// Earlier versions noted only the contest, without the player.
bool ContestFeature::IsPaid(const std::string& contest) const {
    const std::vector<std::string> paid = Lines(PaidContest());
    return Contains(paid, contest) || Contains(paid, contest.substr(0, contest.rfind('/')));
}

/// Replaces the player's last mark. Those of other players on this device stay: the server may not have heard
/// that they are paid.
void ContestFeature::MarkAsPaid(const std::string& contest) {
    std::string marks = contest;
    for (const std::string& mark : Lines(PaidContest())) {
        const bool namesPlayer = mark.find('/') != std::string::npos;
        if (namesPlayer && !mark.ends_with("/" + UserId())) marks += "\n" + mark;
    }
    SetPaidContest(marks);
}

void ContestFeature::Dispose() {
    BaseFeature::Dispose();
    ForgetBoard();
}

void ContestFeature::ForgetBoard() {
    StopFollowing();
    _board.reset();
}

const std::string& ContestFeature::UserId() const { return GetService<LoginService>()->LoginData().userId; }

int64_t ContestFeature::SecondsLeft() const {
    return _board && !_board->StatusEnded() ? DateTimeUtils::SecondsLeft(_endsAt) : 0;
}

const PlayerScores& ContestFeature::Scores() const {
    static const PlayerScores nobody;
    return _board && _board->leaderboard ? *_board->leaderboard : nobody;
}

bool ContestFeature::IsMe(const PlayerScore& score) const { return score.userId == UserId(); }

void ContestFeature::Fetch() {
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Get<std::optional<LeaderboardResponse>>(
        login->LeaderboardUrl() + _contest.board, [this](const Answer& response) { Take(response); },
        login->SignedOptions());
}

void ContestFeature::Take(const Answer& response) {
    if (response.Failed() || !response.Data) return OnNoBoard(response.Failed());
    // A board that has ended does not say when, so the end that is known already is kept.
    const bool isEndKnown =
        _board && _board->channel == response.Data->channel && response.Data->StatusEnded();
    _board = response.Data;
    if (!isEndKnown) _endsAt = ToUnixMs(DateTimeUtils::GetUtcNow()) + _board->endsInMs;
    FollowBoard();
    OnBoardArrived();
    FetchProfiles(Scores());
    KeepEnd();
    // The server still offers a prize that was paid: the last message to it may have got lost.
    const std::string name = NameOf(*_board);
    if (IsLeaderboardEnded() && IsPaid(name) && std::exchange(_claimedAgain, name) != name) ClaimReward();
    OnLeaderboardUpdated.Raise();
}

/// Keeps the end of the contest for the player, unless an earlier end still waits to be seen.
void ContestFeature::KeepEnd() {
    if (_board->IsOngoing() && IsPaid(Nameless + ("/" + UserId())))
        GetFeature<UserStateFeature>()->SaveTogether([this] { MarkAsPaid({}); });
    const std::string name = NameOf(*_board);
    if (!IsLeaderboardEnded() || !_board->leaderboard || WaitingEnd() || IsPaid(name)) return;
    if (Scores().empty() && !_contest.endsWithoutPlayers) return;
    const auto* usual = UsualPrizes();
    _end = {.name = name,
            .leaderboard = Scores(),
            .place = GetCurrentPlayerPosition(),
            .prizes = _board->rankRewards ? *_board->rankRewards
                      : usual             ? *usual
                                          : std::vector<WeeklyLeaderboardRankReward>()};
}

const ContestEnd* ContestFeature::WaitingEnd() const {
    return _end && !IsPaid(_end->name) ? &*_end : nullptr;
}

void ContestFeature::StopFollowing() {
    TimerService::StopTimer(std::exchange(_timer, nullptr));
    _news.End();
    _isListening = false;
}

void ContestFeature::FollowBoard() {
    StopFollowing();
    if (!_board->IsOngoing()) return;
    constexpr int64_t margin = 3000;  // so that the contest has surely ended
    const auto end = [this] {
        _isListening = false;
        Fetch();
    };
    _timer = GetService<TimerService>()->StartTimerMs(
        std::max<int64_t>(_board->endsInMs, 0) + margin, end,
        {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
    if (_board->channel.empty()) return;
    _isListening = true;
    auto* realtime = GetService<AblyService>();
    _news = realtime->SubscribeToChannel(
        _board->channel, "update", [this, realtime](const AblyService::Message& message) {
            LeaderboardUpdate update;
            if (!realtime->TryParseMessage(message, update) ||
                (update.leaderboard && update.leaderboard->empty()))
                return Debugger::LogError(std::string(_contest.name) +
                                          " Leaderboard message LeaderboardUpdate parse error");
            if (!update.leaderboard) return;  // nobody has moved
            OnScoresChanging(*update.leaderboard);
            _board->leaderboard = std::move(update.leaderboard);
            FetchProfiles(Scores());
            OnLeaderboardUpdated.Raise();
        });
}

void ContestFeature::FetchProfiles(const PlayerScores& scores) const {
    auto* profiles = GetFeature<EditProfileFeature>();
    std::vector<std::string> unknown;
    for (const PlayerScore& score : scores) {
        if (!IsMe(score) && !profiles->IsProfileLoaded(score.userId)) unknown.push_back(score.userId);
    }
    if (!unknown.empty()) profiles->FetchManyProfiles(unknown, {});
}

size_t ContestFeature::GetCurrentPlayerPosition() const {
    constexpr size_t nowhere = std::numeric_limits<int>::max() - 1;
    const PlayerScores& scores = Scores();
    const auto me = std::ranges::find_if(scores, [this](const PlayerScore& score) { return IsMe(score); });
    return me == scores.end() ? nowhere : static_cast<size_t>(me - scores.begin());
}

Items ContestFeature::GetRewardForPosition(size_t place) const {
    const auto* tiers = _board && _board->rankRewards ? &*_board->rankRewards : UsualPrizes();
    return tiers ? RewardForPlace(*tiers, place) : Items();
}

void ContestFeature::Pay(const ContestEnd& end) {
    if (!IsPaid(end.name)) {
        GetFeature<UserStateFeature>()->SaveTogether([&] {
            MarkAsPaid(end.name);
            GetService<InventoryService>()->Deposit(end.Reward());
            OnPaid(end);
        });
    }
    ClaimReward();
}

void ContestFeature::ClaimReward() {
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Post<ClaimRewardRequestData, ClaimRewardRequestData>(
        login->LeaderboardUrl() + _contest.claim, {},
        [this](const APIResponse<ClaimRewardRequestData>& response) {
            if (response.Success()) Fetch();
        },
        login->SignedOptions());
}

void ContestFeature::EndNow() {
    if (!_board) throw std::logic_error("no board has come");
    StopFollowing();
    _board->status = "ended";
    SetPaidContest({});
    _end.reset();
    KeepEnd();
    OnLeaderboardUpdated.Raise();
}

void ContestFeature::ShowContestReward(std::shared_ptr<PopupControllerCore> popup) const {
    GetService<PopupService>()->Show(std::move(popup), PopupDisplayMode::OnTopShowPrevious,
                                     {.AllowedStates = {StateId::Lobby},
                                      .AllowedClosingByHotkey = false,
                                      .CloseOnBlockerClick = false,
                                      .Priority = std::numeric_limits<int16_t>::max()});
}

}  // namespace vantrel

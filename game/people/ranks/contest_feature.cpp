#include "game/people/ranks/contest_feature.h"

#include <algorithm>
#include <limits>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "framework/core/debugger.h"
#include "framework/flow/timer_service.h"
#include "framework/net/http_service.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/items/paid_names.h"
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

/// How many seconds one of the server's machines may be behind the others: so long it may still call a
/// contest ongoing that has ended, and ended when the next one has begun.
constexpr int64_t LargestDelay = 60;

/// Before the name of a contest that had no prize when the player saw its end.
constexpr char Seen[] = "seen ";

std::vector<std::string> Lines(const std::string& text) {
    std::vector<std::string> lines;
    std::istringstream stream(text);
    for (std::string line; std::getline(stream, line);) lines.push_back(line);
    return lines;
}

/// Earlier versions noted only the contest, without the player.
bool SaysPaid(const std::string& mark, const std::string& contest) {
    return mark == contest || mark == contest.substr(0, contest.rfind('/'));
}

bool SaysSeen(const std::string& mark, const std::string& contest) {
    return mark == Seen + contest || SaysPaid(mark, contest);
}

}  // namespace

/// Names the player as well: another one on this device may have a place in the same contest. A contest may
/// come without a name; there is never more than one of them.
std::string ContestFeature::NameOf(const std::string& channel) const {
    std::string name = channel.empty() ? "nameless" : channel;
    std::ranges::replace(name, '\n', ' ');  // each mark is a line
    return name + "/" + UserId();
}

/// Whether the player has taken that end. The server may only have begun to count when they saw it, and have
/// a prize now.
bool ContestFeature::IsTaken(const std::string& contest, bool hasPrize) const {
    return std::ranges::any_of(Lines(PaidContests()), [&](const std::string& mark) {
        return hasPrize ? SaysPaid(mark, contest) : SaysSeen(mark, contest);
    });
}

/// Replaces what was noted of a contest. An empty mark means nothing.
void ContestFeature::SetMark(const std::string& contest, const std::string& mark) {
    std::vector<std::string> marks = Lines(PaidContests());
    std::erase_if(marks, [&](const std::string& other) { return SaysSeen(other, contest); });
    if (!mark.empty()) marks.push_back(mark);
    ForgetOldest(marks, [](const std::string&) { return false; });
    std::string text;
    for (const std::string& line : marks) text += line + "\n";
    SetPaidContests(text);
}

void ContestFeature::Dispose() {
    BaseFeature::Dispose();
    ForgetBoard();
}

void ContestFeature::ForgetBoard() {
    StopFollowing();
    _leaderboardResponse.reset();
}

const std::string& ContestFeature::UserId() const { return GetService<LoginService>()->LoginData().userId; }

int64_t ContestFeature::SecondsLeft() const {
    return _leaderboardResponse && !_leaderboardResponse->StatusEnded() ? DateTimeUtils::SecondsLeft(_endsAt)
                                                                        : 0;
}

const PlayerScores& ContestFeature::Scores() const {
    static const PlayerScores nobody;
    return _leaderboardResponse && _leaderboardResponse->leaderboard ? *_leaderboardResponse->leaderboard
                                                                     : nobody;
}

bool ContestFeature::IsMe(const PlayerScore& score) const { return score.userId == UserId(); }

void ContestFeature::Fetch() {
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Get<std::optional<LeaderboardResponse>>(
        login->LeaderboardUrl() + _contest.board,
        [this, request = NextRequest()](const Answer& response) {
            if (request < _lastAnswered) return;  // the answer to a later one has overtaken it
            Take(response, request);
        },
        login->SignedOptions());
}

void ContestFeature::Take(const Answer& response, int request) {
    _lastAnswered = std::max(_lastAnswered, request);
    if (response.Failed() || !response.Data) return OnNoBoard(response.Failed());
    // A machine that has not heard of the new contest yet tells the end of the last one again.
    if (response.Data->StatusEnded() && SecondsLeft() >= LargestDelay &&
        NameOf(response.Data->channel) == _told)
        return OnLeaderboardUpdated.Raise();
    // A board that has ended does not say when. That is only known if it was there before.
    if (!_leaderboardResponse || _leaderboardResponse->channel != response.Data->channel) _endsAt = 0;
    _leaderboardResponse = response.Data;
    _ownPrizes = ReadPrizes(_leaderboardResponse->rankRewards);
    if (!_leaderboardResponse->StatusEnded())
        _endsAt = ToUnixMs(DateTimeUtils::GetUtcNow()) + _leaderboardResponse->endsInMs;
    FollowBoard();
    OnBoardArrived();
    FetchProfiles(Scores());
    FreeNames();
    KeepEnd();
    OnLeaderboardUpdated.Raise();
}

/// A board that stays on is a new contest, also when it bears the name of one that has ended: not every
/// server names each contest anew, or at all.
void ContestFeature::FreeNames() {
    if (!_leaderboardResponse->IsOngoing() || SecondsLeft() < LargestDelay) return;
    for (const std::string& name : {NameOf(""), NameOf(_leaderboardResponse->channel)}) {
        std::erase(_endsNames, name);
        if (!IsTaken(name, false)) continue;
        _told = name;  // or the next one would not be on
        GetFeature<UserStateFeature>()->SaveTogether([&] { SetMark(name, ""); });
    }
}

const std::vector<WeeklyLeaderboardRankReward>& ContestFeature::Prizes() const {
    static const std::vector<WeeklyLeaderboardRankReward> none;
    if (_leaderboardResponse && _ownPrizes) return *_ownPrizes;
    const auto* usual = UsualPrizes();
    return usual ? *usual : none;
}

ContestEnd ContestFeature::EndOfBoard() const {
    return {.name = NameOf(_leaderboardResponse->channel),
            .leaderboard = Scores(),
            .place = GetCurrentPlayerPosition(),
            .prizes = Prizes()};
}

/// Keeps the end of the contest for the player, unless an earlier one still waits with its prize. If they
/// have taken it already, it is the server that has to hear of it.
void ContestFeature::KeepEnd() {
    if (!IsLeaderboardEnded() || !_leaderboardResponse->leaderboard || (_end && _end->Reward().Any())) return;
    if (Scores().empty() && !_contest.endsWithoutPlayers) return;
    ContestEnd end = EndOfBoard();
    if (!end.IsRewardKnown()) return;
    if (!IsTaken(end.name, end.Reward().Any())) {
        _endsNames = {end.name, NameOf("")};
        _end = std::move(end);
    } else if (!_end && _told != end.name) {
        ClaimReward();
    }
}

void ContestFeature::StopFollowing() {
    TimerService::StopTimer(std::exchange(_timer, nullptr));
    _reconnection.End();
    StopListening();
}

void ContestFeature::StopListening() {
    _news.End();
    _isListening = false;
}

void ContestFeature::RetryLater() {
    TimerService::StopTimer(_timer);
    _timer = GetService<TimerService>()->RetryLater(_backoff, [this] { Fetch(); });
}

void ContestFeature::FollowBoard() {
    StopFollowing();
    if (!_leaderboardResponse->IsOngoing()) return;
    constexpr int64_t margin = 3000;  // so that the contest has surely ended
    if (_leaderboardResponse->endsInMs < margin) return RetryLater();
    _backoff = ContentCycle::FirstWait;
    const auto ask = [this] {
        StopListening();
        Fetch();
    };
    _timer = GetService<TimerService>()->StartTimerMs(
        _leaderboardResponse->endsInMs + margin, ask,
        {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
    if (_leaderboardResponse->channel.empty()) return;
    _isListening = true;
    auto* realtime = GetService<AblyService>();
    // Whoever has moved while there was no connection is in no message that is still to come.
    _reconnection = realtime->OnReconnected.Add(ask);
    _news = realtime->SubscribeToChannel(
        _leaderboardResponse->channel, "update", [this, realtime](const AblyService::Message& message) {
            LeaderboardUpdate update;
            if (!realtime->TryParseMessage(message, update) ||
                (update.leaderboard && update.leaderboard->empty()))
                return Debugger::LogError(std::string(_contest.name) +
                                          " Leaderboard message LeaderboardUpdate parse error");
            if (!update.leaderboard) return;  // nobody has moved
            OnScoresChanging(*update.leaderboard);
            _leaderboardResponse->leaderboard = std::move(update.leaderboard);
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

Items ContestFeature::GetRewardForPosition(size_t place) const { return RewardForPlace(Prizes(), place); }

void ContestFeature::Pay(ContestEnd end) {
    const Items reward = end.Reward();
    // It was paid already, or has got a prize since the player saw it.
    if (!_end || _end->name != end.name || _end->Reward().Any() != reward.Any()) return;
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        for (const std::string& name : _endsNames) SetMark(name, reward.Any() ? name : Seen + name);
        GetService<InventoryService>()->Deposit(reward);
        OnPaid(end);
        _end.reset();
    });
    _told.clear();
    Fetch();  // and tells the server, if it still names this end
}

bool ContestFeature::ClaimReward() {
    // The server forgets the prize then, so it has to be on the disk. What is not told now is told later.
    if (!IsLeaderboardEnded() || IsPrizeUnknown() || !GetFeature<UserStateFeature>()->IsOnDisk())
        return false;
    if (_lastAnswered < _firstToKnow) return false;  // the server may have the next one by now
    _firstToKnow = std::numeric_limits<int>::max();
    _told = NameOf(_leaderboardResponse->channel);
    auto* login = GetService<LoginService>();
    HTTPOptions once = login->SignedOptions();
    once.isSentOnce = true;  // a second one would end the next contest
    GetService<HTTPService>()->Post<ClaimRewardRequestData, ClaimRewardRequestData>(
        login->LeaderboardUrl() + _contest.claim, {},
        [this](const APIResponse<ClaimRewardRequestData>& response) {
            _firstToKnow = _lastRequest + 1;
            if (response.Success()) return Fetch();
            _told.clear();  // and told again, if the next board still names it
            if (IsLeaderboardEnded()) RetryLater();
        },
        std::move(once));
    return true;
}

void ContestFeature::EndNow() {
    if (!_leaderboardResponse) throw std::logic_error("no board has come");
    StopFollowing();
    _leaderboardResponse->status = "ended";
    SetPaidContests({});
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

#include "game/people/ranks/contest_feature.h"

#include <algorithm>
#include <limits>
#include <stdexcept>
#include <utility>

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
    PlayerScores leaderboard;
};
BOOST_DESCRIBE_STRUCT(LeaderboardUpdate, (), (leaderboard))

struct ClaimRewardRequestData {};
BOOST_DESCRIBE_STRUCT(ClaimRewardRequestData, (), ())

}  // namespace

void ContestFeature::Dispose() {
    BaseFeature::Dispose();
    Forget();
}

void ContestFeature::Forget() {
    TimerService::StopTimer(std::exchange(_timer, nullptr));
    _news.End();
    _board.reset();
}

const std::string& ContestFeature::UserId() const { return GetService<LoginService>()->LoginData().userId; }

int64_t ContestFeature::SecondsLeft() const {
    return _board && !_board->StatusEnded() ? DateTimeUtils::SecondsLeft(_endsAt) : 0;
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
    _board = response.Data;
    if (_board->status.empty()) _board->status = _board->endsInMs > 0 ? "ongoing" : "ended";
    _endsAt = ToUnixMs(DateTimeUtils::GetUtcNow()) + _board->endsInMs;
    FollowBoard();
    OnBoardArrived();
    FetchProfiles(_board->leaderboard);
    // The server may not have heard that the prize is paid.
    if (IsLeaderboardEnded() && IsPrizePaid() &&
        std::exchange(_claimedAgain, _board->channel) != _board->channel)
        ClaimReward();
    OnLeaderboardUpdated.Raise();
}

void ContestFeature::FollowBoard() {
    TimerService::StopTimer(std::exchange(_timer, nullptr));
    _news.End();
    if (_board->StatusEnded()) return;
    constexpr int64_t margin = 3000;  // so that it has surely ended
    _timer = GetService<TimerService>()->StartTimerMs(
        std::max<int64_t>(_board->endsInMs, 0) + margin, [this] { Fetch(); },
        {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
    if (_board->channel.empty()) return;
    auto* realtime = GetService<AblyService>();
    _news = realtime->SubscribeToChannel(
        _board->channel, "update", [this, realtime](const AblyService::Message& message) {
            LeaderboardUpdate update;
            if (!realtime->TryParseMessage(message, update) || update.leaderboard.empty())
                return Debugger::LogError(std::string(_contest.name) +
                                          " Leaderboard message LeaderboardUpdate parse error");
            OnScoresChanging(update.leaderboard);
            _board->leaderboard = std::move(update.leaderboard);
            FetchProfiles(_board->leaderboard);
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
    if (!_board) return nowhere;
    const PlayerScores& scores = _board->leaderboard;
    const auto me =
        std::find_if(scores.begin(), scores.end(), [this](const PlayerScore& score) { return IsMe(score); });
    return me == scores.end() ? nowhere : static_cast<size_t>(me - scores.begin());
}

Items ContestFeature::GetRewardForPosition(size_t place) const {
    const auto* tiers = _board && _board->rankRewards ? &*_board->rankRewards : UsualPrizes();
    if (!tiers) return {};
    const auto tier = std::find_if(tiers->begin(), tiers->end(), [place](const auto& candidate) {
        return candidate.minRank >= static_cast<int>(place);
    });
    return tier == tiers->end() ? Items() : FromGameContentItems(tier->reward);
}

bool ContestFeature::IsPrizePaid() const {
    return _board && !_board->channel.empty() && PaidContest() == _board->channel;
}

void ContestFeature::ClaimReward() {
    if (!IsLeaderboardEnded()) return;
    if (!IsPrizePaid()) {
        const Items reward = GetRewardForPosition(GetCurrentPlayerPosition() + 1);
        GetFeature<UserStateFeature>()->SaveTogether([&] {
            SetPaidContest(_board->channel);
            GetService<InventoryService>()->Deposit(reward);
            OnPaid(reward);
        });
    }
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
    TimerService::StopTimer(std::exchange(_timer, nullptr));
    _news.End();
    _board->status = "ended";
    SetPaidContest({});
    OnLeaderboardUpdated.Raise();
}

void ContestFeature::ShowContestReward(std::shared_ptr<PopupControllerCore> popup) const {
    auto options = std::make_shared<PopupOptions>();
    options->AllowedClosingByHotkey = options->CloseOnBlockerClick = false;
    options->AllowOnState(StateId::Lobby);
    options->Priority = std::numeric_limits<int16_t>::max();
    GetService<PopupService>()->Show(std::move(popup), PopupDisplayMode::OnTopShowPrevious, {}, options);
}

}  // namespace vantrel

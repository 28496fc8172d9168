#include "game/people/run/leaderboard_samurai_blitz_feature.h"

#include <algorithm>
#include <utility>

#include "framework/flow/timer_service.h"
#include "framework/net/http_service.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/people/run/samurai_blitz_records.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/login/login_service.h"
#include "game/player/realtime/ably_service.h"

namespace vantrel {

namespace {

constexpr char LeaderboardEndpoint[] = "samurai-blitz/leaderboard",
               ClaimRewardEndpoint[] = "samurai-blitz/claim-reward";
constexpr int SlowestTime = 599'999;  ///< where the climb begins after the first run

struct UpdateSamuraiBlitzTimeRequest {
    int time = 0;
};
BOOST_DESCRIBE_STRUCT(UpdateSamuraiBlitzTimeRequest, (), (time))

struct Empty {};
BOOST_DESCRIBE_STRUCT(Empty, (), ())

}  // namespace

void LeaderboardSamuraiBlitzFeature::Dispose() {
    TimerService::StopTimer(_timer);
    _news.End();
    _board.reset();
}

const std::string& LeaderboardSamuraiBlitzFeature::UserId() const {
    return GetService<LoginService>()->LoginData().userId;
}

bool LeaderboardSamuraiBlitzFeature::IsMe(const PlayerScore& score) const { return score.userId == UserId(); }

void LeaderboardSamuraiBlitzFeature::Fetch() {
    if (auto* marketing = Services()->Find<MarketingAnalyticsService>())
        marketing->SendEvent(MarketingAnalyticsEvent::samurai_fetch_start);
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Get<std::optional<LeaderboardResponse>>(
        login->LeaderboardUrl() + LeaderboardEndpoint + "/v2",
        [this](const auto& response) { Take(response); }, login->SignedOptions());
}

void LeaderboardSamuraiBlitzFeature::UpdateScore(int time) {
    if (IsLeaderboardEnded()) return;
    if (!_seenTime) _seenTime = SlowestTime;
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Post<UpdateSamuraiBlitzTimeRequest, std::optional<LeaderboardResponse>>(
        login->LeaderboardUrl() + LeaderboardEndpoint, {time},
        [this](const auto& response) { Take(response); }, login->SignedOptions());
}

void LeaderboardSamuraiBlitzFeature::ClaimReward() {
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Post<Empty, Empty>(
        login->LeaderboardUrl() + ClaimRewardEndpoint, {},
        [this](const APIResponse<Empty>& response) {
            if (response.Success()) Fetch();
        },
        login->SignedOptions());
}

/// What is there stays when nothing has come.
void LeaderboardSamuraiBlitzFeature::Take(const APIResponse<std::optional<LeaderboardResponse>>& response) {
    if (response.Failed() || !response.Data) return;
    if (_board && _board->channel != response.Data->channel) _seenTime.reset();
    _board = response.Data;
    if (_board->status.empty()) _board->status = _board->endsInMs > 0 ? "ongoing" : "ended";
    const TimedRun::Scores& scores = _board->leaderboard;
    const size_t place = TimedRun::PlaceOf(scores, UserId());
    if (!_seenTime && place < scores.size()) _seenTime = scores[place].score;

    TimerService::StopTimer(std::exchange(_timer, nullptr));
    if (!_board->StatusEnded() && _board->endsInMs > 0) {
        constexpr int64_t margin = 1000;  // so that it has surely ended
        _timer = GetService<TimerService>()->StartTimerMs(
            _board->endsInMs + margin, [this] { Fetch(); },
            {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
    }
    _news = FollowBoard(*GetService<AblyService>(), *_board, "SB", [this](TimedRun::Scores now) {
        _board->leaderboard = std::move(now);
        OnLeaderboardUpdated.Raise();
    });
    OnLeaderboardUpdated.Raise();
}

size_t LeaderboardSamuraiBlitzFeature::GetCurrentPlayerPosition() const {
    if (_board) {
        const size_t place = TimedRun::PlaceOf(_board->leaderboard, UserId());
        if (place < _board->leaderboard.size()) return place;
    }
    const auto& content = GetFeature<GameContentFeature>()->Content(&SamuraiBlitzSettings::samuraiBlitz).data;
    return content ? static_cast<size_t>(std::max(content->size, 0)) : 0;
}

TimedRun::Scores LeaderboardSamuraiBlitzFeature::SeenLeaderboard() const {
    if (!_board) return {};
    return _seenTime ? TimedRun::BoardBefore(_board->leaderboard, UserId(), *_seenTime) : _board->leaderboard;
}

void LeaderboardSamuraiBlitzFeature::MarkAsSeen() {
    if (!_board) return;
    const size_t place = TimedRun::PlaceOf(_board->leaderboard, UserId());
    if (place < _board->leaderboard.size()) _seenTime = _board->leaderboard[place].score;
}

}  // namespace vantrel

#include "game/people/run/leaderboard_samurai_blitz_feature.h"

#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "framework/controllers/controller_factory.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/people/run/rank_reward_popup.h"
#include "game/people/run/run_rules.h"
#include "game/people/run/samurai_blitz_records.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/login/login_service.h"

namespace vantrel {

namespace {

constexpr char LeaderboardEndpoint[] = "samurai-blitz/leaderboard";
/// Names the boards whose prizes are paid already.
constexpr char PaidBoard[] = "SB_Paid";
constexpr int SlowestTime = 599'999;  ///< where the climb begins after the first run

struct UpdateSamuraiBlitzTimeRequest {
    int time = 0;
};
BOOST_DESCRIBE_STRUCT(UpdateSamuraiBlitzTimeRequest, (), (time))

}  // namespace

void LeaderboardSamuraiBlitzFeature::Fetch() {
    if (IsListening()) return;
    TrackEvent(MarketingAnalyticsEvent::samurai_fetch_start);
    ContestFeature::Fetch();
}

void LeaderboardSamuraiBlitzFeature::UpdateScore(int time) {
    if (IsLeaderboardEnded()) return;
    if (!_seenTime) _seenTime = SlowestTime;
    _toldTime = time;
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Post<UpdateSamuraiBlitzTimeRequest, std::optional<LeaderboardResponse>>(
        login->LeaderboardUrl() + LeaderboardEndpoint, {time},
        [this, request = NextRequest()](Answer response) {
            if (response.Failed()) {
                // The board lacks this time. Whoever hears of that asks for the board until it comes,
                // and then sends the time once more.
                _toldTime = 0;
                StopListening();
                return OnOutOfReach.Raise();
            }
            if (response.Data && response.Data->endsInMs <= 0) {
                // The race seems to be over. Only its board says so for sure, and what it brings.
                StopListening();
                return Fetch();
            }
            if (response.Data) CompleteAnswer(*response.Data);
            Take(response, request);  // also if a later answer was faster, which may not know of this time
        },
        login->SignedOptions());
}

/// The server's answer to a new time lacks the board's status and its prizes.
void LeaderboardSamuraiBlitzFeature::CompleteAnswer(LeaderboardResponse& answer) const {
    answer.status = "ongoing";
    if (answer.rankRewards.IsNone() && Board() && Board()->channel == answer.channel)
        answer.rankRewards = Board()->rankRewards;
}

/// The next race may have no board before its first time, and one that is over takes none.
void LeaderboardSamuraiBlitzFeature::OnNoBoard(bool isOutOfReach) {
    const bool isOver = Board() && SecondsLeft() <= 0;
    if (isOutOfReach) {
        if (isOver) RetryLater();  // its prize may wait
        return OnOutOfReach.Raise();
    }
    if (isOver) ForgetBoard();
    OnLeaderboardUpdated.Raise();
}

void LeaderboardSamuraiBlitzFeature::OnBoardArrived() {
    const std::string& name = Board()->channel;
    const bool isOver = IsLeaderboardEnded();  // the next race may have the same name, or none
    if (isOver) _toldTime = 0;                 // it may have come too late, and is then for the next race
    if (isOver || (!_seenBoard.empty() && _seenBoard != name)) _seenTime.reset();
    _seenBoard = name;
    if (!_seenTime && !isOver) UpdateCurrentPlayerResult();
}

PlayerScores LeaderboardSamuraiBlitzFeature::SeenLeaderboard() const {
    return _seenTime ? TimedRun::BoardBefore(Scores(), UserId(), *_seenTime) : Scores();
}

void LeaderboardSamuraiBlitzFeature::UpdateCurrentPlayerResult() {
    const size_t place = TimedRun::GetPlayerPosition(Scores(), UserId());
    if (place < Scores().size()) _seenTime = Scores()[place].score;
}

void LeaderboardSamuraiBlitzFeature::ShowRewardPopup() const {
    if (const ContestEnd* end = WaitingEnd())
        ShowContestReward(GetService<ControllerFactory>()->Create<SamuraiBlitzRewardController>(*end));
}

std::string LeaderboardSamuraiBlitzFeature::PaidContests() const { return _preferences.GetText(PaidBoard); }

void LeaderboardSamuraiBlitzFeature::SetPaidContests(const std::string& names) {
    _preferences.SetText(PaidBoard, names);
}

const std::vector<WeeklyLeaderboardRankReward>* LeaderboardSamuraiBlitzFeature::UsualPrizes() const {
    const auto* content = GetFeature<GameContentFeature>()->Settings(&SamuraiBlitzSettings::samuraiBlitz);
    return content ? &content->rankRewards : nullptr;
}

void LeaderboardSamuraiBlitzFeature::OnPaid(const ContestEnd& end) {
    if (end.place == 0)
        GetFeature<EditProfileFeature>()->UpdateLockedAvatarProgress(AvatarRuleKind::SamuraiBlitzRule);
    if (end.Reward().Any())
        TrackFlow(BIAnalyticsEvent::samurai_blitz_claim_reward, CurrencyFlowType::In, end.Reward());
}

}  // namespace vantrel

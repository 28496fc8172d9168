#include "game/people/ranks/leaderboard_feature.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/flow/timer_service.h"
#include "framework/net/http_service.h"
#include "framework/overlays/toaster_service.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/localized_text.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/states/state_ids.h"
#include "game/level/play/gameplay_feature.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/people/ranks/leaderboard_info_popup.h"
#include "game/people/ranks/leaderboard_popup.h"
#include "game/people/ranks/leaderboard_reward_view.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/login/login_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char PlayerScoresKey[] = "Leaderboard_PlayerScores";
constexpr char UpdateLevelComplete[] = "levels-completed-times",
               GlobalEndpoint[] = "levels-completed-times/all-time/global",
               CountryEndpoint[] = "levels-completed-times/all-time/country";
constexpr std::ptrdiff_t MostPerRequest = 100;

struct UpdateLevelsClientRequest {
    std::vector<CompletedLevel> data;
};
BOOST_DESCRIBE_STRUCT(UpdateLevelsClientRequest, (), (data))

struct Empty {};
BOOST_DESCRIBE_STRUCT(Empty, (), ())

}  // namespace

void LeaderboardFeature::Initialize() {
    Listen(OnLeaderboardUpdated, [this] {
        if (WaitingEnd()) ShowRewardPopup();
    });
    _isEnabled = Configs()->GetConfigOrUsual<LeaderboardFeatureConfig>().IsEnabled;
    if (!_isEnabled) return;
    if (_preferences.Has(PlayerScoresKey)) FromSaved(_preferences.GetText(PlayerScoresKey), _completedLevels);
    Listen(GetFeature<GameContentFeature>()->OnGameContentFetched, [this](const GameContentData&) {
        FollowCycle();
        PostCompletedLevels();
    });
    Listen(GetFeature<GameplayFeature>()->OnLevelWon,
           [this](const LevelCompletePopupData& won) { TryUpdateScore(won.Level); });
}

/// Each cycle has its own board, and may have other prizes.
void LeaderboardFeature::FollowCycle() {
    _cycle.Follow(&LeaderboardSettings::weeklyLeaderboard, *GetFeature<GameContentFeature>(),
                  *GetService<TimerService>(), [this] { FollowCycle(); });
    Fetch();
}

bool LeaderboardFeature::IsActive() const {
    const auto* content = GetFeature<GameContentFeature>();
    return _isEnabled && content->IsOpen(&LeaderboardSettings::weeklyLeaderboard);
}

int64_t LeaderboardFeature::CycleEnd() const {
    return GetFeature<GameContentFeature>()
        ->GameContent(&LeaderboardSettings::weeklyLeaderboard)
        .nextUpdateAt.value_or(0);
}

int64_t LeaderboardFeature::TimeLeft() const {
    return std::max<int64_t>(DateTimeUtils::SecondsLeft(CycleEnd()), 0);
}

int64_t LeaderboardFeature::GetEndTime() const { return SecondsLeft() > 0 ? SecondsLeft() : TimeLeft(); }

std::string LeaderboardFeature::PaidContests() const {
    return GetFeature<UserStateFeature>()->Part<LeaderboardRecord>().claimedContest;
}

void LeaderboardFeature::SetPaidContests(const std::string& names) {
    GetFeature<UserStateFeature>()->Part<LeaderboardRecord>().claimedContest = names;
}

const std::vector<WeeklyLeaderboardRankReward>* LeaderboardFeature::UsualPrizes() const {
    const auto* content = GetFeature<GameContentFeature>()->Settings(&LeaderboardSettings::weeklyLeaderboard);
    return content ? &content->rankRewards : nullptr;
}

void LeaderboardFeature::OnPaid(const ContestEnd& end) {
    TrackFlow(BIAnalyticsEvent::leaderboard_claim_reward, CurrencyFlowType::In, end.Reward(),
              {{"player_position", static_cast<int64_t>(end.place) + 1}});
}

void LeaderboardFeature::OnNoBoard(bool isOutOfReach) {
    _isOutOfReach = isOutOfReach;
    ForgetBoard();
    OnLeaderboardUpdated.Raise();
}

void LeaderboardFeature::OnScoresChanging(PlayerScores& scores) {
    std::ranges::stable_sort(scores,
                             [](const PlayerScore& a, const PlayerScore& b) { return a.score > b.score; });
    TellWhoOvertakes(scores);
}

void LeaderboardFeature::TellWhoOvertakes(const PlayerScores& scores) const {
    const PlayerScore* other = WhoOvertook(UserId(), Scores(), scores);
    auto* toasters = Services()->Find<ToasterService>();
    if (!toasters || !other) return;
    const std::string name = GetFeature<EditProfileFeature>()->GetPlayerName(other->userId);
    toasters->ShowToaster("OvertakenToaster",
                          Localized("{0} has overtaken you in the weekly contest.", {name}));
}

void LeaderboardFeature::FetchLeaderboard(LeaderboardType type,
                                          std::function<void(LeaderboardType, const Result&)> onComplete) {
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Get<LeaderboardResponse>(
        login->LeaderboardUrl() + (type == LeaderboardType::Country ? CountryEndpoint : GlobalEndpoint),
        [this, type, onComplete](const APIResponse<LeaderboardResponse>& response) {
            if (response.Success()) {
                _globalPlayerScores = response.Data.leaderboard.value_or(PlayerScores());
                FetchProfiles(_globalPlayerScores);
            }
            onComplete(type, response);
        },
        login->SignedOptions());
}

void LeaderboardFeature::TryUpdateScore(int level) {
    _completedLevels.completedLevels.push_back({{ToUnixMs(DateTimeUtils::GetUtcNow()), level}, UserId()});
    StoreCompletedLevels();
    PostCompletedLevels();
}

void LeaderboardFeature::StoreCompletedLevels() {
    if (_completedLevels.completedLevels.empty())
        _preferences.Delete(PlayerScoresKey);
    else
        _preferences.SetText(PlayerScoresKey, ToJson(_completedLevels));
    _preferences.Save();
}

/// Sends one request at a time, so that each only removes the wins that it has sent. The wins of other
/// players on this device wait behind the player's own.
void LeaderboardFeature::PostCompletedLevels() {
    if (_isPosting) return;
    auto& waiting = _completedLevels.completedLevels;
    const auto others = std::ranges::stable_partition(
        waiting, [this](const UnsentLevel& won) { return won.userId.empty() || won.userId == UserId(); });
    const auto count = std::min(others.begin() - waiting.begin(), MostPerRequest);
    if (count == 0) return;
    _isPosting = true;
    const UpdateLevelsClientRequest request{{waiting.begin(), waiting.begin() + count}};
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Post<UpdateLevelsClientRequest, Empty>(
        login->LeaderboardUrl() + UpdateLevelComplete, request,
        [this, count](const APIResponse<Empty>& response) {
            _isPosting = false;
            if (response.Failed()) return;  // sent again with the next win, or at the next start
            auto& sent = _completedLevels.completedLevels;
            sent.erase(sent.begin(), sent.begin() + count);
            StoreCompletedLevels();
            PostCompletedLevels();
            if (!_isPosting) Fetch();
        },
        login->SignedOptions());
}

void LeaderboardFeature::ShowPopup() {
    GetService<PopupService>()->ShowNew<LeaderboardPopupController>(PopupDisplayMode::Regular,
                                                                    {.AllowedStates = {StateId::Lobby}});
}

void LeaderboardFeature::ShowRewardPopup() {
    if (const ContestEnd* end = WaitingEnd())
        ShowContestReward(GetService<ControllerFactory>()->Create<LeaderboardRewardController>(*end));
}

void LeaderboardFeature::ShowInfoPopup() {
    GetService<PopupService>()->ShowNew<LeaderboardInfoPopupController>(PopupDisplayMode::OnTopShowPrevious,
                                                                        {.AllowedStates = {StateId::Lobby}});
}

void LeaderboardFeature::ShowInfoPopupOnceACycle() {
    constexpr int64_t largestCorrection = 100'000;  // ms by which the server may correct a cycle's end
    auto* user = GetFeature<UserStateFeature>();
    auto& info = user->Part<LeaderboardRecord>().weeklyLeaderboardShowInfoPopupData;
    if (std::abs(info.expiresAt - CycleEnd()) > largestCorrection) info = {CycleEnd(), false};
    if (!IsActive() || WaitingEnd() || std::exchange(info.shown, true)) return;
    user->SaveUserData();
    ShowInfoPopup();
}

}  // namespace vantrel

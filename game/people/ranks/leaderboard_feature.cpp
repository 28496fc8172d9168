#include "game/people/ranks/leaderboard_feature.h"

#include <algorithm>

#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/debugger.h"
#include "framework/net/http_service.h"
#include "framework/overlays/toaster_service.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/localized_text.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/states/state_ids.h"
#include "game/level/play/gameplay_feature.h"
#include "game/people/ranks/leaderboard_reward_popup.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/login/login_service.h"
#include "game/player/realtime/ably_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char PlayerScoresKey[] = "Leaderboard_PlayerScores";
constexpr char WeeklyEndpoint[] = "levels-completed-times/weekly",
               ClaimEndpoint[] = "levels-completed-times/weekly/claim-reward";
constexpr char UpdateEndpoint[] = "levels-completed-times";
constexpr size_t MostPerRequest = 100;

struct UpdateLevelsClientRequest {
    std::vector<CompletedLevel> data;
};
BOOST_DESCRIBE_STRUCT(UpdateLevelsClientRequest, (), (data))

struct LeaderboardUpdate {
    std::vector<PlayerScore> leaderboard;
};
BOOST_DESCRIBE_STRUCT(LeaderboardUpdate, (), (leaderboard))

struct Empty {};
BOOST_DESCRIBE_STRUCT(Empty, (), ())

}  // namespace

Subscription FollowBoard(AblyService& realtime, const LeaderboardResponse& board, const std::string& logName,
                         std::function<void(std::vector<PlayerScore>)> onChange) {
    if (board.StatusEnded() || board.channel.empty()) return {};
    return realtime.SubscribeToChannel(
        board.channel, "update",
        [&realtime, logName, onChange = std::move(onChange)](const AblyService::Message& message) {
            LeaderboardUpdate update;
            if (realtime.TryParseMessage(message, update) && !update.leaderboard.empty())
                return onChange(std::move(update.leaderboard));
            Debugger::LogError(logName + " Leaderboard message LeaderboardUpdate parse error");
        });
}

Items PrizeFor(size_t place, const LeaderboardResponse* board,
               const std::vector<WeeklyLeaderboardRankReward>* usual) {
    const auto* tiers = board && board->rankRewards ? &*board->rankRewards : usual;
    if (!tiers) return {};
    const auto tier = std::find_if(tiers->begin(), tiers->end(), [place](const auto& candidate) {
        return candidate.minRank >= static_cast<int>(place);
    });
    return tier == tiers->end() ? Items() : FromGameContentItems(tier->reward);
}

void LeaderboardFeature::Initialize() {
    const Preferences& preferences = *GetService<ControllerFactory>()->GetScene().Engine().preferences;
    if (preferences.Has(PlayerScoresKey)) FromJson(preferences.GetText(PlayerScoresKey), _completedLevels);
    Listen(GetFeature<GameContentFeature>()->OnGameContentFetched, [this](const GameContentData&) {
        FetchWeeklyLeaderboard();
        PostCompletedLevels();
    });
    Listen(GetFeature<GameplayFeature>()->OnLevelWon,
           [this](const LevelCompletePopupData& won) { TryUpdateScore(won.Level); });
}

void LeaderboardFeature::Dispose() {
    BaseFeature::Dispose();
    _news.End();
}

bool LeaderboardFeature::IsActive() const {
    return GetFeature<GameContentFeature>()->IsOpen(&LeaderboardSettings::weeklyLeaderboard);
}

int64_t LeaderboardFeature::SecondsLeft() const { return DateTimeUtils::SecondsLeft(_endsAt); }

bool LeaderboardFeature::IsMe(const PlayerScore& score) const {
    return score.userId == GetService<LoginService>()->LoginData().userId;
}

void LeaderboardFeature::FetchWeeklyLeaderboard() {
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Get<std::optional<LeaderboardResponse>>(
        login->LeaderboardUrl() + WeeklyEndpoint,
        [this](const APIResponse<std::optional<LeaderboardResponse>>& response) {
            _weekly = response.Success() ? response.Data : std::nullopt;
            if (_weekly) _endsAt = ToUnixMs(DateTimeUtils::GetUtcNow()) + _weekly->endsInMs;
            _news.End();
            if (_weekly && _weekly->StatusEnded()) ShowRewardPopup();
            if (_weekly) {
                _news = FollowBoard(*GetService<AblyService>(), *_weekly, "Weekly",
                                    [this](std::vector<PlayerScore> scores) {
                                        TellWhoOvertakes(scores);
                                        _weekly->leaderboard = std::move(scores);
                                        OnLeaderboardUpdated.Raise();
                                    });
            }
            OnLeaderboardUpdated.Raise();
        },
        login->SignedOptions());
}

/// Whoever is directly before the player now, and was not before them.
void LeaderboardFeature::TellWhoOvertakes(const std::vector<PlayerScore>& scores) const {
    const auto placeOfMe = [this](const std::vector<PlayerScore>& board) {
        return std::find_if(board.begin(), board.end(), [this](const PlayerScore& p) { return IsMe(p); }) -
               board.begin();
    };
    const auto place = placeOfMe(scores), before = placeOfMe(_weekly->leaderboard);
    auto* toasters = Services()->Find<ToasterService>();
    const bool isOnBoard = place < static_cast<std::ptrdiff_t>(scores.size());
    if (toasters && isOnBoard && place > before)
        toasters->ShowToaster("OvertakenToaster", Localized("{0} has overtaken you.",
                                                            {scores[static_cast<size_t>(place) - 1].name}));
}

void LeaderboardFeature::TryUpdateScore(int level) {
    _completedLevels.completedLevels.push_back({ToUnixMs(DateTimeUtils::GetUtcNow()), level});
    StoreCompletedLevels();
    PostCompletedLevels();
}

void LeaderboardFeature::StoreCompletedLevels() {
    Preferences& preferences = *GetService<ControllerFactory>()->GetScene().Engine().preferences;
    if (_completedLevels.completedLevels.empty())
        preferences.Delete(PlayerScoresKey);
    else
        preferences.SetText(PlayerScoresKey, ToJson(_completedLevels));
    preferences.Save();
}

/// One request at a time, so that none takes away what another has carried.
void LeaderboardFeature::PostCompletedLevels() {
    auto& waiting = _completedLevels.completedLevels;
    if (_isPosting || waiting.empty()) return;
    _isPosting = true;
    const size_t count = std::min(waiting.size(), MostPerRequest);
    const UpdateLevelsClientRequest request{
        {waiting.begin(), waiting.begin() + static_cast<std::ptrdiff_t>(count)}};
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Post<UpdateLevelsClientRequest, Empty>(
        login->LeaderboardUrl() + UpdateEndpoint, request,
        [this, count](const APIResponse<Empty>& response) {
            _isPosting = false;
            if (response.Failed()) return;  // with the next win, or at the next start
            auto& sent = _completedLevels.completedLevels;
            sent.erase(sent.begin(), sent.begin() + static_cast<std::ptrdiff_t>(count));
            StoreCompletedLevels();
            sent.empty() ? FetchWeeklyLeaderboard() : PostCompletedLevels();
        },
        login->SignedOptions());
}

Items LeaderboardFeature::GetRewardForPosition(int position) const {
    const auto& content =
        GetFeature<GameContentFeature>()->Content(&LeaderboardSettings::weeklyLeaderboard).data;
    return PrizeFor(static_cast<size_t>(position), Weekly(), content ? &content->rankRewards : nullptr);
}

void LeaderboardFeature::ShowRewardPopup() {
    const auto& board = _weekly->leaderboard;
    const auto me =
        std::find_if(board.begin(), board.end(), [this](const PlayerScore& score) { return IsMe(score); });
    auto options = std::make_shared<PopupOptions>();
    options->AllowedClosingByHotkey = options->CloseOnBlockerClick = false;
    options->AllowOnState(StateId::Lobby);
    auto popup = GetService<ControllerFactory>()->Create<LeaderboardRewardController>(
        static_cast<int>(me - board.begin()) + 1);
    GetService<PopupService>()->Show(std::move(popup), PopupDisplayMode::Regular, {}, options);
}

void LeaderboardFeature::ClaimReward() {
    if (!_weekly || !_weekly->StatusEnded()) return;
    const auto& board = _weekly->leaderboard;
    const auto me =
        std::find_if(board.begin(), board.end(), [this](const PlayerScore& score) { return IsMe(score); });
    auto* user = GetFeature<UserStateFeature>();
    // The server may ask again when it has not heard of the claim.
    if (std::string& claimed = user->Part<LeaderboardRecord>().claimedContest; claimed != _weekly->channel) {
        user->SaveTogether([&] {
            claimed = _weekly->channel;
            if (me != board.end())
                GetService<InventoryService>()->Deposit(
                    GetRewardForPosition(static_cast<int>(me - board.begin()) + 1));
        });
    }
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Post<Empty, Empty>(
        login->LeaderboardUrl() + ClaimEndpoint, {},
        [this](const APIResponse<Empty>& response) {
            if (response.Success()) FetchWeeklyLeaderboard();
        },
        login->SignedOptions());
}

}  // namespace vantrel

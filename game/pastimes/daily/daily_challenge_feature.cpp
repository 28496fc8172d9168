#include "game/pastimes/daily/daily_challenge_feature.h"

#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/popups/popup_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/ads/daily_limit.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/premium/premium_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/states/state_ids.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_assets.h"
#include "game/pastimes/daily/daily_challenge_calendar_popup.h"
#include "game/pastimes/daily/daily_challenge_outcome.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

std::shared_ptr<PopupOptions> MustChoose() {
    auto options = std::make_shared<PopupOptions>();
    options->AllowOnState(StateId::Gameplay);
    options->AllowedClosingByHotkey = options->CloseOnBlockerClick = false;
    return options;
}

}  // namespace

void DailyChallengeFeature::Initialize() {
    if (const auto* config = Configs()->GetConfig<DailyChallengeConfig>()) _config = *config;
    GetFeature<GameplayFeature>()->SetMode(GameType::DailyChallenge, this);
}

DailyChallengeData& DailyChallengeFeature::Data() const {
    return GetFeature<UserStateFeature>()->Part<DailyChallengeRecord>().dailyChallengeData;
}

DailyChallengeLevelData& DailyChallengeFeature::SelectedLevel() const {
    return Data().dailyChallengeLevelDictionary[DailyChallenge::LevelName(_selectedDay)];
}

const DailyChallengeGameContent* DailyChallengeFeature::Content() const {
    if (!_config.IsEnabled) return nullptr;
    return GetFeature<GameContentFeature>()->IfOpen(&DailyChallengeSettings::dailyChallenge);
}

DailyChallengeFeature::Day DailyChallengeFeature::Today() const {
    return std::chrono::floor<std::chrono::days>(DateTimeUtils::GetUtcNow());
}

int64_t DailyChallengeFeature::SecondsToNextDay() const {
    return DateTimeUtils::SecondsLeft(ToUnixMs(std::chrono::sys_days(Today()) + std::chrono::days(1)));
}

int DailyChallengeFeature::AvailableFreeTries(Day day) const {
    const auto* content = Content();
    const bool hasFreeTry = content && !content->reattempts.empty() && content->reattempts[0].free;
    if (!hasFreeTry || day != Today() || StateOf(day) == DailyChallengeDayState::Completed) return 0;
    // Whoever only looks at a day leaves no trace in the record.
    const auto* level = Data().dailyChallengeLevelDictionary.Find(DailyChallenge::LevelName(day));
    const int all = GetFeature<PremiumFeature>()->WasPurchased() ? 2 : 1;
    return level ? std::max(all - level->freeTriesUsed, 0) : all;
}

Items DailyChallengeFeature::ReattemptPrice() const {
    const auto* content = Content();
    return content && !content->reattempts.empty() ? FromGameContentItem(content->reattempts[0].item)
                                                   : Items();
}

int64_t DailyChallengeFeature::NextTryPrice() const {
    return AvailableFreeTries(_selectedDay) > 0 ? 0 : TotalOf(ReattemptPrice()._coins);
}

bool DailyChallengeFeature::PlayDailyChallenge() {
    if (AvailableFreeTries(_selectedDay) <= 0 &&
        !GetService<InventoryService>()->CanWithdraw(ReattemptPrice()))
        return false;
    GoToChallenge();
    return true;
}

void DailyChallengeFeature::GoToChallenge() {
    auto* gameplay = GetFeature<GameplayFeature>();
    if (gameplay->Controller()) return gameplay->PlayCurrentLevel();
    const auto go = [gameplay] { gameplay->GoToGameplay(GameType::DailyChallenge); };
    if (AvailableFreeTries(_selectedDay) <= 0) return go();
    GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::DailyChallenge, go);
}

bool DailyChallengeFeature::IsWatchAdAvailable() const {
    const auto* content = Content();
    if (!content || AvailableFreeTries(_selectedDay) > 0) return false;
    const AdFlagsDailyChallenge& offers = GetFeature<AdsFeature>()->Offers().dailyChallenge;
    if (!GetFeature<GameplayFeature>()->Controller()) {
        return offers.playFromCalenderScreen &&
               IsLeftToday(Data().lastPlayWatchAdTime, Data().playWatchAdUsed,
                           content->adSettings.maxPlaysPerDay);
    }
    const int limit = content->adSettings.maxPlayAgainPerRound;
    return offers.playAgainFromGameLostScreen && (limit == 0 || SelectedLevel().watchAdUsed < limit);
}

void DailyChallengeFeature::PlayDailyChallengeAfterAd(std::function<void()> onPlay) {
    GetFeature<AdsFeature>()->ShowRewarded("Daily Challenge Popup", [this, onPlay](const Result& result) {
        if (result.Failed()) return;
        ++(GetFeature<GameplayFeature>()->Controller() ? SelectedLevel().watchAdUsed
                                                       : Data().playWatchAdUsed);
        _isPaidByAd = true;
        GoToChallenge();
        onPlay();
    });
}

bool DailyChallengeFeature::IsDoubleRewardAvailable() const {
    const auto* content = Content();
    return content && GetFeature<AdsFeature>()->Offers().dailyChallenge.doubleRewards &&
           IsLeftToday(Data().lastDoubleRewardTime, Data().doubleRewardsUsed,
                       content->adSettings.maxDoubleRewardsPerDay);
}

void DailyChallengeFeature::DoubleReward(const Items& reward, std::function<void()> onDoubled) {
    GetFeature<AdsFeature>()->ShowRewardedToDouble("Daily Challenge Reward Popup",
                                                   [this, reward, onDoubled](const Result& result) {
                                                       if (result.Failed()) return;
                                                       ++Data().doubleRewardsUsed;
                                                       GetService<InventoryService>()->Deposit(reward);
                                                       onDoubled();
                                                   });
}

void DailyChallengeFeature::ShowPlayPopup() {
    auto options = std::make_shared<PopupOptions>();
    options->AllowOnState(StateId::Lobby);
    auto popup = GetService<ControllerFactory>()->Create<DailyChallengeCalendarPopupController>();
    GetService<PopupService>()->Show(std::move(popup), PopupDisplayMode::Regular, {}, options);
}

void DailyChallengeFeature::CheckAndShowPopup() {
    if (!IsUnlocked()) return;
    const bool isNew =
        Data().dailyChallengeLevelDictionary.Keys().empty() && !std::exchange(_hasShownItself, true);
    if (std::exchange(_hasPlayed, false) || isNew) ShowPlayPopup();
}

void DailyChallengeFeature::LoadLevel(LevelLoaded onLoaded) {
    auto* bundles = GetService<AssetBundlesService>();
    bundles->LoadRecord<DailyChallengeLevelConfig>(
        "challenges", DailyChallenge::LevelName(_selectedDay),
        DailyChallenge::UsualLevelName(Data(), _selectedDay),
        [=, this](const ResultOf<DailyChallengeLevelConfig>& config) {
            if (config.Failed()) return onLoaded(nullptr);
            _level = config.Data;
            LoadLevelAsset(*bundles, _level._levelAsset, [=, this](const LevelData* level) {
                _boardsCount = level ? static_cast<int>(level->BoardsList.size()) : 0;
                onLoaded(level);
            });
        });
}

int DailyChallengeFeature::Seconds() const { return Content() ? Content()->levelTimeSeconds : 0; }

void DailyChallengeFeature::OnStarted() {
    _hasPlayed = true;
    _startTime = DateTimeUtils::GenerateRelativeTimestamp();
    const bool isPaidByAd = std::exchange(_isPaidByAd, false);
    const bool isFree = !isPaidByAd && AvailableFreeTries(_selectedDay) > 0;
    const Items price = isPaidByAd || isFree ? Items() : ReattemptPrice();
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        if (isFree) ++SelectedLevel().freeTriesUsed;
        GetService<InventoryService>()->Withdraw(price);
        GetFeature<UserStateFeature>()->SaveUserData();
    });
    auto* analytics = Services()->Find<IBIAnalyticsService>();
    if (!analytics) return;
    Value::Map properties{{"type", Value(isPaidByAd ? "ad"
                                         : isFree   ? "free"
                                                    : "coins")},
                          {"level_name", Value(_level._levelAsset)}};
    analytics->AddCurrencyProperties(CurrencyFlowType::Out, price, properties);
    analytics->Emit(BIAnalyticsEvent::play_daily_challenge, EventCategory::completed, std::move(properties));
}

void DailyChallengeFeature::TellEnd(bool isWon, const Items& reward) const {
    auto* analytics = Services()->Find<IBIAnalyticsService>();
    if (!analytics) return;
    analytics->EmitFlow(BIAnalyticsEvent::dailychallenge_egs, CurrencyFlowType::In, reward,
                        {{"success", isWon},
                         {"total_time", (DateTimeUtils::GenerateRelativeTimestamp() - _startTime) / 1000},
                         {"level_name", _level._levelAsset}});
}

/// The day, its rewards and those of the month are one change of the record.
std::function<void()> DailyChallengeFeature::OnWon() {
    const auto* content = Content();
    if (!content) return [this] { GetFeature<GameplayFeature>()->Leave(); };
    DailyChallengeOutcome outcome;
    outcome.seconds = (DateTimeUtils::GenerateRelativeTimestamp() - _startTime) / 1000;
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        DailyChallengeData& data = Data();
        outcome.reward = DailyChallenge::TakeBoardRewards(SelectedLevel(), *content, _boardsCount - 1);
        if (!std::exchange(SelectedLevel().completed, true)) {
            outcome.reward = outcome.reward + FromGameContentItems(content->reward);
            DailyChallenge::CompleteNewbieLevel(data);
        }
        for (const int milestone : DailyChallenge::TakeReachedMilestones(data, _selectedDay)) {
            outcome.milestoneDays = DailyChallenge::MilestoneDays(milestone, _selectedDay);
            if (milestone == DailyChallenge::MilestonesCount - 1) {  // the whole month
                GetFeature<EditProfileFeature>()->UpdateLockedAvatarProgress(
                    AvatarRuleKind::DailyCalendarRule);
            }
            const Items reward = DailyChallenge::MilestoneReward(*content, _config, milestone);
            outcome.reward = outcome.reward + reward;
            if (auto* analytics = Services()->Find<IBIAnalyticsService>())
                analytics->EmitFlow(BIAnalyticsEvent::dc_milestone_reward, CurrencyFlowType::In, reward);
        }
        GetService<InventoryService>()->Deposit(outcome.reward);
    });
    TellEnd(true, outcome.reward);
    return [this, outcome] {
        auto popup = GetService<ControllerFactory>()->Create<DailyChallengeCompletePopupController>(outcome);
        GetService<PopupService>()->Show(std::move(popup), PopupDisplayMode::Regular, {}, MustChoose());
    };
}

std::vector<Items> DailyChallengeFeature::BoardRewards() const {
    std::vector<Items> rewards;
    if (const auto* content = Content()) {
        for (const auto& board : content->subLevels) rewards.push_back(FromGameContentItems(board.reward));
    }
    return rewards;
}

size_t DailyChallengeFeature::PassedBoards() const {
    return static_cast<size_t>(std::max(SelectedLevel().achievedSubLevel + 1, 0));
}

void DailyChallengeFeature::OnLost(size_t board, bool outOfTime) {
    DailyChallengeOutcome outcome;
    outcome.isOutOfTime = outOfTime;
    if (const auto* content = Content()) {
        GetFeature<UserStateFeature>()->SaveTogether([&] {
            outcome.reward =
                DailyChallenge::TakeBoardRewards(SelectedLevel(), *content, static_cast<int>(board) - 1);
            GetService<InventoryService>()->Deposit(outcome.reward);
        });
    }
    TellEnd(false, outcome.reward);
    auto popup = GetService<ControllerFactory>()->Create<DailyChallengeOverPopupController>(outcome);
    GetService<PopupService>()->Show(std::move(popup), PopupDisplayMode::Regular, {}, MustChoose());
}

}  // namespace vantrel

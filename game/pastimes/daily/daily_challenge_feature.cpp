#include "game/pastimes/daily/daily_challenge_feature.h"

#include <algorithm>

#include "engine/base/lower_case.h"
#include "engine/storage/preferences.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"
#include "framework/popups/popup_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/ads/daily_limit.h"
#include "game/goods/inventory/held_price_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/leftover_rewards.h"
#include "game/goods/premium/premium_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/states/state_ids.h"
#include "game/level/play/gameplay_feature.h"
#include "game/pastimes/daily/daily_challenge_calendar_popup.h"
#include "game/pastimes/daily/daily_challenge_week_popup.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr const char* PlayDcCountKey = "PlayDcCounter";
constexpr char WeekReward[] = "daily_challenge_week", CompletedDcRewardKey[] = "completed_dc_reward";
/// Waits among the player's rewards, from the end of an advertisement until the first touch of its try.
constexpr char PaidTry[] = "daily_challenge_try";

std::string DateText(DailyChallenge::Day day) {
    std::array<char, 16> text{};
    std::snprintf(text.data(), text.size(), "%02u/%02u/%04d", static_cast<unsigned>(day.day()),
                  static_cast<unsigned>(day.month()), static_cast<int>(day.year()));
    return text.data();
}

}  // namespace

void DailyChallengeFeature::Initialize() {
    _config = Configs()->GetConfigOrUsual<DailyChallengeConfig>();
    Listen(GetFeature<PremiumFeature>()->OnPremiumPurchased, [this] { GiveFreeTriesBack(); });
    Keep(PayLeftoverRewards(*GetFeature<UserStateFeature>(), *GetService<MonoService>(),
                            [this] { DepositPlayReward(); }));
}

void DailyChallengeFeature::Dispose() {
    BaseFeature::Dispose();
    TimerService::StopTimer(std::exchange(_dayTimer, nullptr));
}

DailyChallengeData& DailyChallengeFeature::Data() const {
    return GetFeature<UserStateFeature>()->Part<DailyChallengeRecord>().dailyChallengeData;
}

DailyChallengeLevelData& DailyChallengeFeature::SelectedDay() const {
    return Data().dailyChallengeLevelDictionary[LevelName()];
}

DailyChallengeLevelData& DailyChallengeFeature::SelectedLevel() const {
    if (Data().isNewbieCompleted || !_debugLevelName.empty()) return SelectedDay();
    return Data().dailyChallengeLevelDictionary[DailyChallenge::UsualLevelName(Data(), _selectedDay)];
}

std::string DailyChallengeFeature::LevelName() const {
    return _debugLevelName.empty() ? DailyChallenge::GetLevelNameForDate(_selectedDay) : _debugLevelName;
}

/// Whether it is switched off: by the build, or by a flag of the server. Its settings can do the same.
bool DailyChallengeFeature::IsSwitchedOff() const {
    const auto* flags = Services()->Find<ABTestingService>();
    return !_config.IsEnabled || (flags && flags->FlagEnabled("daily_challenge_disabled", true));
}

const DailyChallengeGameContent* DailyChallengeFeature::Content() const {
    const auto* content = GetFeature<GameContentFeature>();
    const auto* settings = content->Settings(&DailyChallengeSettings::dailyChallenge);
    const bool isOpen =
        settings && content->IsOpen(settings->active && !IsSwitchedOff(), settings->unlockLevel);
    return isOpen ? settings : nullptr;
}

DayViewButtonState DailyChallengeFeature::GetDayState(Day day) const {
    const auto state = DailyChallenge::GetDayState(Data(), day, GetUtcToday());
    return _debugUnlockAll && state == DayViewButtonState::Inactive ? DayViewButtonState::Available : state;
}

DailyChallengeFeature::Day DailyChallengeFeature::GetUtcToday() const {
    return std::chrono::floor<std::chrono::days>(DateTimeUtils::GetUtcNow());
}

int DailyChallengeFeature::AvailableFreeTries(Day day) const {
    const auto* content = Content();
    const bool hasFreeTry = content && !content->reattempts.empty() && content->reattempts[0].free;
    if (!hasFreeTry || day != GetUtcToday() || GetDayState(day) == DayViewButtonState::Completed) return 0;
    // Whoever only looks at a day leaves no trace in the record.
    const auto* level = Data().dailyChallengeLevelDictionary.Find(DailyChallenge::GetLevelNameForDate(day));
    const int all = GetFeature<PremiumFeature>()->WasPurchased() ? 2 : 1;
    return level ? std::max(all - level->freeTriesUsed, 0) : all;
}

DailyTry DailyChallengeFeature::NextTry() const {
    // An advertisement may have paid for a try that never began.
    if (GetFeature<UserStateFeature>()->HasPendingGrant(PaidTry))
        return {.offeredOn = GetUtcToday(), .freeTotal = 1, .isPaidByAd = true};
    const auto* content = Content();
    DailyTry next{.offeredOn = GetUtcToday(),
                  .freeLeft = AvailableFreeTries(_selectedDay),
                  .freeTotal = GetFeature<PremiumFeature>()->WasPurchased() ? 2 : 1};
    if (content && !content->reattempts.empty())
        next.price = FromGameContentItem(content->reattempts[0].item);
    return next;
}

bool DailyChallengeFeature::PlayDailyChallenge(const DailyTry& offered) {
    if (!offered.IsFree() && !GetService<InventoryService>()->CanWithdraw(offered.price)) return false;
    GoToChallenge(offered);
    return true;
}

void DailyChallengeFeature::GoToChallenge(const DailyTry& offered) {
    _agreed = offered;
    auto* gameplay = GetFeature<GameplayFeature>();
    if (gameplay->Controller()) return gameplay->PlayCurrentLevel();
    const auto go = [gameplay] { gameplay->GoToGameplay(GameType::DailyChallenge); };
    if (!offered.IsFree()) return go();
    GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::DailyChallenge, go);
}

/// Whoever buys the premium pass has more free tries, and all are there again.
void DailyChallengeFeature::GiveFreeTriesBack() {
    for (const Day day : {GetUtcToday(), _selectedDay}) {
        if (auto* level = Data().dailyChallengeLevelDictionary.Find(DailyChallenge::GetLevelNameForDate(day)))
            level->freeTriesUsed = 0;
    }
    GetFeature<UserStateFeature>()->SaveUserData();
    OnStateUpdated.Raise();
}

bool DailyChallengeFeature::IsPlayLevelAdAvailable() const {
    const auto* content = Content();
    if (!content || NextTry().Price() == 0) return false;
    const AdFlagsDailyChallenge& offers = GetFeature<AdsFeature>()->Offers().dailyChallenge;
    if (!GetFeature<GameplayFeature>()->Controller()) {
        return offers.playFromCalenderScreen &&
               IsLeftToday(Data().lastPlayWatchAdTime, Data().playWatchAdUsed,
                           content->adSettings.maxPlaysPerDay);
    }
    const int limit = content->adSettings.maxPlayAgainPerRound;
    return offers.playAgainFromGameLostScreen && (limit == 0 || SelectedLevel().watchAdUsed < limit);
}

void DailyChallengeFeature::PlayDailyChallengeAfterAd(DailyTry offered, std::function<void()> onPlay) {
    offered.isPaidByAd = true;
    GetFeature<AdsFeature>()->ShowAd("Daily Challenge Popup", [this, offered, onPlay](const Result& result) {
        if (result.Failed()) return;
        auto* user = GetFeature<UserStateFeature>();
        user->SaveTogether([&] {
            ++(GetFeature<GameplayFeature>()->Controller() ? SelectedLevel().watchAdUsed
                                                           : Data().playWatchAdUsed);
            user->AddPendingGrant(PaidTry, {});
        });
        GoToChallenge(offered);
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
                                                       auto* user = GetFeature<UserStateFeature>();
                                                       user->AddPendingGrant(CompletedDcRewardKey, reward);
                                                       user->SaveUserData();
                                                       onDoubled();
                                                   });
}

void DailyChallengeFeature::DepositPlayReward() {
    GetService<InventoryService>()->DepositPendingGrants(CompletedDcRewardKey);
}

void DailyChallengeFeature::ShowPlayPopup() {
    GetService<PopupService>()->Show(
        GetService<ControllerFactory>()->Create<PlayDailyChallengePopupController>(),
        PopupDisplayMode::Regular, {.AllowedStates = {StateId::Lobby}}, [this](const Result& result) {
            if (result.Failed()) return;
            _hasPlayed = false;
            _hasSeenCalendar = true;
        });
}

std::optional<DailyChallenge::Milestone> DailyChallengeFeature::WaitingMilestone() const {
    return DailyChallenge::NextToPay(Data(), GetUtcToday());
}

bool DailyChallengeFeature::IsMilestonePaid(int number) const {
    return DailyChallenge::IsPaid(Data(), {GetUtcToday(), number});
}

Items DailyChallengeFeature::GetMilestoneReward(int number) const {
    const auto* content = Content();
    return content ? DailyChallenge::GetMilestoneReward(*content, _config, number) : Items();
}

void DailyChallengeFeature::PayMilestone(DailyChallenge::Milestone milestone) {
    if (DailyChallenge::IsPaid(Data(), milestone)) return;
    const Items reward = GetMilestoneReward(milestone.number);
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        DailyChallenge::MarkAsPaid(Data(), milestone);
        GetService<InventoryService>()->Deposit(reward);
    });
    TrackFlow(BIAnalyticsEvent::dc_milestone_reward, CurrencyFlowType::In, reward);
}

PastimeSign DailyChallengeFeature::Sign() const {
    if (!IsUnlocked()) return {};
    const bool isFree = AvailableFreeTries(GetUtcToday()) > 0;
    return {.isShown = true,
            .text = isFree ? "Free" : "",
            .secondsLeft = isFree ? 0 : GetTimeLeft(),
            .count = static_cast<int>(static_cast<unsigned>(GetUtcToday().day())),
            .isDone = DailyChallenge::AllDaysCompleted(Data(), GetUtcToday()),
            .isWaiting = GetDayState(GetUtcToday()) != DayViewButtonState::Completed};
}

void DailyChallengeFeature::OnLobbyIconClick() {
    ShowPlayPopup();
    TrackEvent(BIAnalyticsEvent::clicked_dc_lobby_btn);
}

void DailyChallengeFeature::CheckEventSchedule() {
    _selectedDay = GetUtcToday();
    WaitForNextDay();
    OnStateUpdated.Raise();
}

void DailyChallengeFeature::WaitForNextDay() {
    TimerService::StopTimer(std::exchange(_dayTimer, nullptr));
    _dayTimer =
        GetService<TimerService>()->StartTimer(static_cast<float>(GetTimeLeft() + 1),
                                               [this] {
                                                   WaitForNextDay();
                                                   OnStateUpdated.Raise();
                                               },
                                               {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
}

bool DailyChallengeFeature::WillBeUnlocked(int& levelsLeft, int& unlockThreshold) const {
    const auto* content = GetFeature<GameContentFeature>();
    const auto* settings = content->Settings(&DailyChallengeSettings::dailyChallenge);
    return content->WillBeUnlocked(IsSwitchedOff() ? nullptr : settings, levelsLeft, unlockThreshold);
}

void DailyChallengeFeature::CheckAndShowPopup() {
    DepositPlayReward();  // of a play whose end was cut short
    TryShowCompletedPopup();
    if (!IsUnlocked()) return;
    const bool isNew = _preferences.GetInt(PlayDcCountKey) <= 0 && !_hasSeenCalendar;
    if (_hasPlayed || isNew) ShowPlayPopup();
}

/// Days that were caught up on belong to weeks that are over. A level may outlast the week in which it began.
void DailyChallengeFeature::CompleteInWeek() {
    if (!_config._isCalendarEnabled ||
        DailyChallenge::WeekOf(_selectedDay) != DailyChallenge::WeekOf(_begunOn))
        return;
    _newInWeek = _selectedDay;
    if (!DailyChallenge::IsWeekCompleted(Data(), _selectedDay)) return;
    auto* user = GetFeature<UserStateFeature>();
    user->AddPendingGrant(WeekReward, _config._calendarReward);
    user->UserStateData()->pendingGrants.back().details =
        std::chrono::sys_days(_selectedDay).time_since_epoch().count();
}

const PendingGrant* DailyChallengeFeature::WaitingWeek() const {
    const auto& grants = GetFeature<UserStateFeature>()->UserStateData()->pendingGrants;
    const auto week = std::ranges::find(grants, WeekReward, &PendingGrant::id);
    return week == grants.end() ? nullptr : &*week;
}

Items DailyChallengeFeature::WaitingWeekReward() const {
    const PendingGrant* week = WaitingWeek();
    return week ? week->items : Items();
}

void DailyChallengeFeature::DepositWeekReward() {
    if (const auto reward = GetFeature<UserStateFeature>()->TakePendingGrant(WeekReward))
        GetService<InventoryService>()->Deposit(*reward);
}

/// The week is shown also when the game has ended before the player took the chest.
void DailyChallengeFeature::TryShowCompletedPopup() {
    std::optional<Day> day = _newInWeek;
    if (const PendingGrant* week = WaitingWeek())
        day = std::chrono::sys_days(std::chrono::days(static_cast<int>(week->details.Number())));
    if (!day) return;
    GetService<PopupService>()->Show(
        GetService<ControllerFactory>()->Create<CompleteDailyChallengePopupController>(*day),
        PopupDisplayMode::Regular,
        {.AllowedStates = {StateId::Lobby}, .AllowedClosingByHotkey = false, .CloseOnBlockerClick = false},
        [this](const Result& result) {
            if (result.Success()) _newInWeek.reset();
        });
}

void DailyChallengeFeature::ClearProgress() {
    if (!_debugLevelName.empty()) return ClearProgressForLevel(_debugLevelName);
    for (int i = 1; i <= DailyChallenge::DaysInMonth(GetUtcToday()); ++i)
        Data().dailyChallengeLevelDictionary[DailyChallenge::GetLevelNameForDate(
            GetUtcToday().year() / GetUtcToday().month() / i)] = {};
    Data().dailyChallengeMilestoneDatas = {};
    ClearProgressForLevel(LevelName());
}

void DailyChallengeFeature::ClearProgressForLevel(const std::string& levelName) {
    Data().dailyChallengeLevelDictionary[levelName] = {};
    GetFeature<UserStateFeature>()->SaveUserData();
    OnStateUpdated.Raise();
}

void DailyChallengeFeature::ResetDay() {
    _debugLevelName.clear();
    _debugUnlockAll = false;
}

/// How a level is called after a day that a tester has typed: one from 1 to 7, its English name, or a date.
static std::string DayIn(std::string text) {
    std::string shape = text;
    for (char& c : shape) {
        if (std::isdigit(static_cast<unsigned char>(c))) c = '0';
    }
    if (shape == "00/00/0000") {
        const int day = std::stoi(text), month = std::stoi(text.substr(3)), year = std::stoi(text.substr(6));
        if (!(std::chrono::year(year) / month / day).ok()) throw std::domain_error(text);
        return std::to_string(day) + "_" + std::to_string(month) + "_" + std::to_string(year);
    }
    text = LowerCase(text);
    for (const char* name : {"sunday", "monday", "tuesday", "wednesday", "thursday", "friday", "saturday"}) {
        if (text != name) continue;
        text[0] = static_cast<char>(std::toupper(text[0]));
        return text;
    }
    const int number = KnownNumberIn(text);
    if (number < 1 || number > 7) throw std::domain_error(text);
    return std::to_string(number);
}

std::vector<TesterCommand> DailyChallengeFeature::Commands() {
    const auto run = [this](const std::string& argument) {
        if (argument == "clear") return ClearProgress();
        if (argument == "unlock") return SetDebugUnlockAll();
        if (argument == "reset") return ResetDay();
        SetDay(DayIn(argument));
    };
    return {
        {"dc", "clear, unlock, reset, or a day whose level comes next, such as 5, friday or 05/03/2025", run},
        {"daily_challenge", "the same", run}};
}

void DailyChallengeFeature::LoadConfig(const std::string& levelName, Day day, ConfigLoaded onLoaded) {
    GetService<AssetBundlesService>()->LoadRecord<DailyChallengeLevelConfig>(
        "challenges", levelName, DailyChallenge::UsualLevelName(Data(), day), std::move(onLoaded));
}

void DailyChallengeFeature::FindTodaysLevel(std::function<void(bool isThere)> onAnswer) {
    LoadConfig(DailyChallenge::GetLevelNameForDate(GetUtcToday()), GetUtcToday(),
               [onAnswer](const ResultOf<DailyChallengeLevelConfig>& config) { onAnswer(config.Success()); });
}

void DailyChallengeFeature::LoadSelectedLevel(ConfigLoaded onLoaded) {
    LoadConfig(LevelName(), _selectedDay, std::move(onLoaded));
}

void DailyChallengeFeature::PayTry(const std::string& levelAsset) {
    _hasPlayed = true;
    _preferences.SetInt(PlayDcCountKey, _preferences.GetInt(PlayDcCountKey) + 1);
    _preferences.Save();
    const DailyTry agreed = std::exchange(_agreed, {}).value_or(NextTry());
    _begunOn = agreed.offeredOn;
    const Items price = agreed.isPaidByAd || agreed.IsFree() ? Items() : agreed.price;
    const auto useUp = [this, agreed] {
        if (agreed.isPaidByAd) GetFeature<UserStateFeature>()->TakePendingGrant(PaidTry);
        if (agreed.IsFree()) ++SelectedDay().freeTriesUsed;
    };
    GetFeature<HeldPriceFeature>()->Pay(price, useUp, [this] { return IsUnlocked(); });
    const char* type = agreed.isPaidByAd ? "ad" : agreed.IsFree() ? "free" : "coins";
    TrackFlow(BIAnalyticsEvent::play_daily_challenge, CurrencyFlowType::Out, price,
              {{"type", type}, {"dow", DateText(_selectedDay)}, {"level_name", levelAsset}});
}

Items DailyChallengeFeature::EndPlay(size_t boardsPassed, bool isWon) {
    const auto* content = Content();
    if (!content) return {};
    Items reward;
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        reward =
            DailyChallenge::GetAchievedReward(SelectedLevel(), *content, static_cast<int>(boardsPassed) - 1);
        if (isWon) reward = reward + CompleteDay(*content);
        GetFeature<UserStateFeature>()->AddPendingGrant(CompletedDcRewardKey, reward);
    });
    return reward;
}

Items DailyChallengeFeature::CompleteDay(const DailyChallengeGameContent& content) {
    Items reward;
    if (!std::exchange(SelectedDay().completed, true)) {
        reward = FromGameContentItems(content.reward);
        SelectedLevel().completed = true;
        DailyChallenge::CompleteNewbieLevel(Data());
        if (_debugLevelName.empty()) {
            _completedDay = _selectedDay;
            CompleteInWeek();
        }
    }
    if (DailyChallenge::CompletedDays(Data(), _selectedDay) == DailyChallenge::DaysInMonth(_selectedDay))
        GetFeature<EditProfileFeature>()->UpdateLockedAvatarProgress(AvatarRuleKind::DailyCalendarRule);
    return reward;
}

}  // namespace vantrel

#include "game/pastimes/calendar/weekly_calendar_feature.h"

#include <algorithm>

#include "framework/controllers/controller_factory.h"
#include "framework/flow/mono_service.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/leftover_rewards.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/states/state_ids.h"
#include "game/level/progress/level_feature.h"
#include "game/pastimes/calendar/weekly_calendar_popup.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char MonthGift[] = "calendar_month";

}  // namespace

void WeeklyCalendarFeature::Initialize() {
    Keep(PayLeftoverRewards(*GetFeature<UserStateFeature>(), *GetService<MonoService>(),
                            [this] { TakeMonthGift(); }));
}

WeeklyCalendarData& WeeklyCalendarFeature::Data() const {
    return GetFeature<UserStateFeature>()->Part<WeeklyCalendarRecord>().weeklyCalendarData;
}

const RewardCalendarGameContent* WeeklyCalendarFeature::Content() const {
    return GetFeature<GameContentFeature>()->IfOpen(&WeeklyCalendarSettings::rewardCalendar);
}

void WeeklyCalendarFeature::CheckAndShowPopupIfReady() {
    if (!_showed && Content() && CanClaim()) ShowWeeklyCalendarPopup();
}

void WeeklyCalendarFeature::ShowWeeklyCalendarPopup() {
    RewardCalendar::RestartIfLost(Data(), DateTimeUtils::GetUtcNow());
    GetService<PopupService>()->Show(
        GetService<ControllerFactory>()->Create<WeeklyCalendarPopupController>(), PopupDisplayMode::Regular,
        {.AllowedStates = {StateId::Lobby}, .AllowedClosingByHotkey = false, .CloseOnBlockerClick = false},
        [this](const Result& result) {
            if (result.Success()) _showed = true;
        });
}

std::optional<Items> WeeklyCalendarFeature::TryGetRewardForDay(int day) const {
    const auto* content = Content();
    return content ? RewardCalendar::WeekReward(*content, Data(), day) : std::nullopt;
}

std::vector<RewardCalendarMonth> WeeklyCalendarFeature::TryGetCurrentMonthRewards() const {
    const auto* content = Content();
    return content ? RewardCalendar::MonthRewards(*content, Data()) : std::vector<RewardCalendarMonth>();
}

bool WeeklyCalendarFeature::CanClaim() const {
    return RewardCalendar::CanClaim(Data(), DateTimeUtils::GetUtcNow());
}

void WeeklyCalendarFeature::Claim(const Items& reward, const Items& monthGift) {
    if (!CanClaim()) return;
    const int day = Day() + 1, monthDay = MonthDay() + 1;
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        RewardCalendar::AdvanceDay(Data(), DateTimeUtils::GetUtcNow());
        if (monthGift.Any()) user->AddPendingGrant(MonthGift, monthGift);
        GetService<InventoryService>()->Deposit(reward);
    });
    TrackFlow(BIAnalyticsEvent::claim_daily_calendar, CurrencyFlowType::In, reward,
              {{"day_week", day}, {"day_month", monthDay}});
}

void WeeklyCalendarFeature::TakeMonthGift() {
    GetService<InventoryService>()->DepositPendingGrants(MonthGift);
}

std::vector<StoredTime> WeeklyCalendarFeature::StoredTimes() {
    return {{.name = "calendar",
             .time = Data().retentionLossTime,
             .longest = std::chrono::hours(RewardCalendar::RetentionLossHours),
             .kind = StoredTime::Kind::Midnight}};
}

void WeeklyCalendarFeature::SetMonthDay(int monthDay) {
    Data().monthDay = std::clamp(monthDay, 0, RewardCalendar::MonthDays - 1);
}

std::vector<TesterCommand> WeeklyCalendarFeature::Commands() {
    return {{"set_month_day", "N: so many days of the calendar's month have been claimed",
             [this](const std::string& days) { SetMonthDay(NumberIn(days)); }},
            {"login_calendar", "shows the calendar of gifts",
             [this](const std::string&) { ShowWeeklyCalendarPopup(); }}};
}

}  // namespace vantrel

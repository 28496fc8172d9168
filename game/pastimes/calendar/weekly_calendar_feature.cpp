#include "game/pastimes/calendar/weekly_calendar_feature.h"

#include "framework/controllers/controller_factory.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/states/state_ids.h"
#include "game/level/progress/level_feature.h"
#include "game/pastimes/calendar/weekly_calendar_popup.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

WeeklyCalendarData& WeeklyCalendarFeature::Data() const {
    return GetFeature<UserStateFeature>()->Part<WeeklyCalendarRecord>().weeklyCalendarData;
}

const RewardCalendarGameContent* WeeklyCalendarFeature::Content() const {
    return GetFeature<GameContentFeature>()->IfOpen(&WeeklyCalendarSettings::rewardCalendar);
}

void WeeklyCalendarFeature::CheckAndShowPopupIfReady() {
    if (!Content()) return;
    RewardCalendar::RestartIfLost(Data(), DateTimeUtils::GetUtcNow());
    if (_showed || !RewardCalendar::CanClaim(Data(), DateTimeUtils::GetUtcNow())) return;
    _showed = true;
    ShowWeeklyCalendarPopup();
}

void WeeklyCalendarFeature::ShowWeeklyCalendarPopup() {
    auto options = std::make_shared<PopupOptions>();
    options->AllowOnState(StateId::Lobby);
    options->AllowedClosingByHotkey = options->CloseOnBlockerClick = false;
    GetService<PopupService>()->Show(GetService<ControllerFactory>()->Create<WeeklyCalendarPopupController>(),
                                     PopupDisplayMode::Regular, {}, options);
}

Items WeeklyCalendarFeature::GetRewardForDay(int day) const {
    const auto* content = Content();
    return content ? RewardCalendar::WeekReward(*content, Data(), day) : Items();
}

std::vector<RewardCalendarMonth> WeeklyCalendarFeature::GetCurrentMonthRewards() const {
    const auto* content = Content();
    return content ? RewardCalendar::MonthRewards(*content, Data()) : std::vector<RewardCalendarMonth>();
}

std::optional<Items> WeeklyCalendarFeature::Claim() {
    const UtcTime now = DateTimeUtils::GetUtcNow();
    if (!Content() || !RewardCalendar::CanClaim(Data(), now)) return {};
    const int day = Day() + 1, monthDay = MonthDay() + 1;
    Items reward = GetRewardForDay(day);
    for (const RewardCalendarMonth& entry : GetCurrentMonthRewards()) {
        if (entry.day == monthDay) reward = reward + FromGameContentItems(entry.reward);
    }
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        RewardCalendar::AdvanceDay(Data(), now);
        GetService<InventoryService>()->Deposit(reward);
    });
    if (auto* analytics = Services()->Find<IBIAnalyticsService>()) {
        Value::Map properties{{"day_week", Value(day)}, {"day_month", Value(monthDay)}};
        analytics->AddCurrencyProperties(CurrencyFlowType::In, reward, properties);
        analytics->Emit(BIAnalyticsEvent::claim_daily_calendar, EventCategory::completed,
                        std::move(properties));
    }
    return reward;
}

}  // namespace vantrel

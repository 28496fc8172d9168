#include "game/pastimes/calendar/weekly_calendar_popup.h"

#include "game/goods/ads/ads_feature.h"
#include "game/goods/rewards/reward_flight_view.h"
#include "game/pastimes/calendar/weekly_calendar_feature.h"
#include "game/pastimes/calendar/weekly_calendar_records.h"

namespace vantrel {

void WeeklyCalendarDayView::SetDayState(int currentDayIndex) {
    _dayClaimed->SetActive(_dayIndex < currentDayIndex);
    _dayCurrent->SetActive(_dayIndex == currentDayIndex);
}

void WeeklyCalendarPopupController::OnViewLoaded() {
    CreateDays();
    CreateMonthDays();
    Listen(View()->_claimButton, [this] { OnClaimClick(); });
}

void WeeklyCalendarPopupController::CreateDays() {
    const auto* feature = GetFeature<WeeklyCalendarFeature>();
    SceneObject& first = View()->_day->Object();
    for (int i = 0; i < RewardCalendar::WeekDays; ++i) {
        SceneObject& object = first.Copy(first.Parent());
        auto& day = *object.Get<WeeklyCalendarDayView>();
        day._dayIndex = i;
        day._dayTitle->Translate("Day {0}", std::vector<std::string>{std::to_string(i + 1)});
        day._packageView->Show(feature->GetRewardForDay(i + 1));
        day.SetDayState(feature->Day());
        _days.push_back(day);
    }
    first.SetActive(false);
}

void WeeklyCalendarPopupController::CreateMonthDays() {
    const auto* feature = GetFeature<WeeklyCalendarFeature>();
    const float days = static_cast<float>(RewardCalendar::MonthDays);
    View()->_monthProgress->SetFillAmount(static_cast<float>(feature->MonthDay()) / days);
    SceneObject& first = *View()->_monthDay;
    const float width = first.Parent()->Rect()->Size().x;
    for (const RewardCalendarMonth& entry : feature->GetCurrentMonthRewards()) {
        SceneObject& day = first.Copy(first.Parent());
        day.Rect()->SetAnchoredPosition(
            {width * static_cast<float>(entry.day) / days, day.Rect()->AnchoredPosition().y});
        day.Find("day")->Get<Label>()->SetText(std::to_string(entry.day));
        day.Find("check")->SetActive(entry.day <= feature->MonthDay());
    }
    first.SetActive(false);
}

void WeeklyCalendarPopupController::OnClaimClick() {
    auto* feature = GetFeature<WeeklyCalendarFeature>();
    const int day = feature->Day();
    View()->_claimButton->SetInteractable(false);
    const auto reward = feature->Claim();
    if (!reward) return View()->Close();
    WeeklyCalendarDayView& claimed = *_days[static_cast<size_t>(day)];
    claimed.SetDayState(day + 1);
    CollectReward(*reward, *claimed._packageView, {}, WhileAlive([this] {
                      View()->Close();
                      GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::RewardCalendar);
                  }));
}

}  // namespace vantrel

#include "game/pastimes/daily/daily_challenge_calendar_popup.h"

#include "game/goods/shop/shop_feature.h"
#include "game/pastimes/daily/daily_challenge_feature.h"

namespace vantrel {

namespace {

std::string MonthName(DailyChallenge::Day day) {
    constexpr const char* names[] = {"January", "February", "March",     "April",   "May",      "June",
                                     "July",    "August",   "September", "October", "November", "December"};
    return names[static_cast<unsigned>(day.month()) - 1];
}

}  // namespace

void DailyChallengeCalendarPopupController::OnViewLoaded() {
    auto* feature = GetFeature<DailyChallengeFeature>();
    DailyChallengeCalendarPopupView& view = *View();
    view._monthNameLabel->Translate(MonthName(feature->Today()));
    CreateMilestones();
    CreateDays();
    Listen(view._playButton->_button, [this, feature] {
        if (feature->PlayDailyChallenge()) return View()->Close();
        GetFeature<ShopFeature>()->OfferCoins(View()->_playButton->Object(),
                                              OutOfCoinsReason::DailyChallenge);
    });
    Listen(view._playButton->_watchAdButton,
           [this, feature] { feature->PlayDailyChallengeAfterAd(WhileAlive([this] { View()->Close(); })); });

    size_t lastAvailable = _days.size();
    for (size_t i = 0; i < _days.size(); ++i) {
        const auto day = feature->Today().year() / feature->Today().month() / static_cast<int>(i + 1);
        if (feature->StateOf(day) == DailyChallengeDayState::Available) lastAvailable = i;
    }
    const bool hasAvailableDays = lastAvailable < _days.size();
    view._returnTomorrowLabel->SetActive(!hasAvailableDays);
    view._playDayLabel->Object().SetActive(hasAvailableDays);
    view._playButton->Object().SetActive(hasAvailableDays);
    if (hasAvailableDays) SelectDay(lastAvailable);
}

void DailyChallengeCalendarPopupController::CreateMilestones() {
    const auto* feature = GetFeature<DailyChallengeFeature>();
    const auto month = feature->Today();
    const float days = static_cast<float>(DailyChallenge::DaysInMonth(month));
    View()->_milestoneProgress->SetFillAmount(static_cast<float>(feature->CompletedDays()) / days);
    SceneObject& first = *View()->_milestone;
    const float width = first.Parent()->Rect()->Size().x;
    for (int i = 0; i < DailyChallenge::MilestonesCount; ++i) {
        const int value = DailyChallenge::MilestoneDays(i, month);
        SceneObject& milestone = first.Copy(first.Parent());
        milestone.Rect()->SetAnchoredPosition(
            {width * static_cast<float>(value) / days, milestone.Rect()->AnchoredPosition().y});
        milestone.Find("day")->Get<Label>()->SetText(std::to_string(value));
        milestone.Find("check")->SetActive(feature->CompletedDays() >= value);
    }
    first.SetActive(false);
}

/// Weeks begin on Monday.
void DailyChallengeCalendarPopupController::CreateDays() {
    const auto* feature = GetFeature<DailyChallengeFeature>();
    const auto month = feature->Today();
    const std::chrono::weekday firstWeekday{std::chrono::sys_days(month.year() / month.month() / 1)};
    SceneObject& placeholder = *View()->_placeholder;
    for (unsigned i = 1; i < firstWeekday.iso_encoding(); ++i) placeholder.Copy(placeholder.Parent());
    placeholder.SetActive(false);
    SceneObject& first = View()->_day->Object();
    for (int i = 1; i <= DailyChallenge::DaysInMonth(month); ++i) {
        auto& day = *first.Copy(first.Parent()).Get<DailyChallengeDayView>();
        const auto state = feature->StateOf(month.year() / month.month() / i);
        day.SetState(static_cast<int>(state));
        day._dayLabel->SetText(std::to_string(i));
        day._selected->SetActive(false);
        day._button->SetInteractable(state == DailyChallengeDayState::Available);
        Listen(day._button, [this, index = _days.size()] { SelectDay(index); });
        _days.push_back(day);
    }
    first.SetActive(false);
}

void DailyChallengeCalendarPopupController::SelectDay(size_t index) {
    auto* feature = GetFeature<DailyChallengeFeature>();
    const auto today = feature->Today();
    const int number = static_cast<int>(index) + 1;
    feature->SetChallengeDate(today.year() / today.month() / number);
    for (size_t i = 0; i < _days.size(); ++i) _days[i]->_selected->SetActive(i == index);
    View()->_playDayLabel->Translate(
        "Play {0} {1}", std::vector<std::string>{Localized(MonthName(today)), std::to_string(number)});
    View()->_playButton->Show(feature->NextTryPrice(), feature->IsWatchAdAvailable());
}

}  // namespace vantrel

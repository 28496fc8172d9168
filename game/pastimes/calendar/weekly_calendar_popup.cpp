#include "game/pastimes/calendar/weekly_calendar_popup.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/chest/collect_and_open.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/pastimes/calendar/weekly_calendar_feature.h"
#include "game/pastimes/calendar/weekly_calendar_records.h"

namespace vantrel {

void WeeklyCalendarDayView::SetDayState(int currentDayIndex) {
    _dayClaimed->SetActive(_dayIndex < currentDayIndex);
    _dayCurrent->SetActive(_dayIndex == currentDayIndex);
}

void WeeklyCalendarDayView::PlayAppearAnimation() {
    _dayChangeAnimation->Pose("In", 0);
    Engine().tweens->DelayedCall(this, _appearDelay, [this] { _dayChangeAnimation->SetTrigger("In"); });
}

void WeeklyCalendarDayView::PlayClaimAnim(std::function<void()> onComplete) {
    Engine().tweens->KillTarget(*this);  // it may still be about to appear
    _dayChangeAnimation->Play(_completedAnimName);
    _dayChangeAnimation->ExpectCall("OnStamped");
    _dayChangeAnimation->OnEnd(std::move(onComplete));
}

void WeeklyCalendarDayView::OnStamped() {
    _sparkleParticles->Play();
    PlaySound("sfx_tick");
    Vibrate(VibrationTarget::LobbyFeatureGained);
}

void WeeklyCalendarPopupController::OnViewLoaded() {
    UpdateDaysState();
    CreateMonthDays();
    ShowNextDay();
    Listen(View()->_claimButton, [this] { OnClaimClick(); });
}

void WeeklyCalendarPopupController::UpdateDaysState() {
    const auto* feature = GetFeature<WeeklyCalendarFeature>();
    int number = 0;
    for (const auto& day : View()->_days) {
        day->_dayIndex = number++;
        day->_dayTitle->Translate("Day {0}", std::vector<std::string>{std::to_string(number)});
        day->_items = feature->TryGetRewardForDay(number).value_or(day->_items);
        day->_packageView->Show(day->_items);
        day->SetDayState(feature->Day());
        day->PlayAppearAnimation();
    }
}

void WeeklyCalendarPopupController::CreateMonthDays() {
    const auto* feature = GetFeature<WeeklyCalendarFeature>();
    const float days = static_cast<float>(RewardCalendar::MonthDays);
    View()->_monthProgress->Show(feature->MonthDay(), RewardCalendar::MonthDays);
    std::vector<Ref<MonthGiftView>> gifts = View()->_monthDays;
    if (const auto rewards = feature->TryGetCurrentMonthRewards(); !rewards.empty()) {
        SceneObject& first = gifts.front()->Object();
        for (const auto& own : std::exchange(gifts, {})) own->Object().SetActive(false);
        for (const RewardCalendarMonth& entry : rewards) {
            auto& gift = *first.Copy(first.Parent()).Get<MonthGiftView>();
            gift.Object().SetActive(true);
            gift._day = entry.day;
            gift._items = FromGameContentItems(entry.reward);
            gifts.push_back(gift);
        }
    }
    for (const auto& gift : gifts) {
        gift->Show(gift->_day, static_cast<float>(gift->_day) / days, gift->_items,
                   gift->_day <= feature->MonthDay());
        if (gift->_day == feature->MonthDay() + 1) _monthGift = gift;
    }
}

/// The next reward comes with the next day of UTC, which is not everybody's tomorrow.
void WeeklyCalendarPopupController::ShowNextDay() {
    View()->_returnTomorrowLabel->SetTime(DateTimeUtils::SecondsLeftToday(),
                                          WhileAlive([this] { ShowNextDay(); }));
}

void WeeklyCalendarPopupController::OnClaimClick() {
    auto* feature = GetFeature<WeeklyCalendarFeature>();
    if (!feature->CanClaim()) return View()->Close();
    const int day = feature->Day();
    View()->_claimButton->Object().SetActive(false);
    View()->_closeButton->SetInteractable(false);
    WeeklyCalendarDayView& card = *View()->_days[static_cast<size_t>(day)];
    card.SetDayState(day + 1);
    View()->_monthProgress->Grow(feature->MonthDay() + 1, RewardCalendar::MonthDays);
    card.PlayClaimAnim(WhileAlive([this, &card] { GiveDay(card); }));  // a chest covers all this
}

void WeeklyCalendarPopupController::GiveDay(const WeeklyCalendarDayView& card) {
    const auto pay = [feature = GetFeature<WeeklyCalendarFeature>(), reward = card._items,
                      month = _monthGift ? _monthGift->_items : Items()] { feature->Claim(reward, month); };
    CollectAndOpen(card._items, *card._packageView, pay, WhileAlive([this] { GiveMonthGift(); }));
}

void WeeklyCalendarPopupController::GiveMonthGift() {
    if (!_monthGift) return Leave();
    _monthGift->Give(
        _monthGift->_items, [feature = GetFeature<WeeklyCalendarFeature>()] { feature->TakeMonthGift(); },
        WhileAlive([this] { Leave(); }));
}

void WeeklyCalendarPopupController::Leave() {
    View()->Close();
    GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::RewardCalendar);
}

}  // namespace vantrel

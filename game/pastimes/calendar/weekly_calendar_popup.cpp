#include "game/pastimes/calendar/weekly_calendar_popup.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/rewards/reward_flight_view.h"
#include "game/pastimes/calendar/weekly_calendar_feature.h"
#include "game/pastimes/calendar/weekly_calendar_records.h"

namespace vantrel {

void WeeklyCalendarDayView::SetDayState(int currentDayIndex) {
    _dayClaimed->SetActive(_dayIndex < currentDayIndex);
    _dayCurrent->SetActive(_dayIndex == currentDayIndex);
}

void WeeklyCalendarDayView::PlayClaimAnim() {
    constexpr float stampTime = 0.25f;
    Tweens& tweens = *Engine().tweens;
    _dayClaimed->SetLocalScale(2.6f);
    tweens.Scale(*_dayClaimed, 1, stampTime)->SetEase(Ease::InCubic)->OnComplete([this, &tweens] {
        _sparkleParticles->Play();
        tweens.PunchScale(Object(), {0.1f, 0.1f}, 0.35f, 3);
        PlaySound("sfx_tick");
        Vibrate(VibrationTarget::LobbyFeatureGained);
    });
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
    SceneObject& first = View()->_monthDay->Object();
    for (const RewardCalendarMonth& entry : feature->GetCurrentMonthRewards()) {
        auto& gift = *first.Copy(first.Parent()).Get<MonthGiftView>();
        gift.Show(entry.day, static_cast<float>(entry.day) / days, FromGameContentItems(entry.reward),
                  entry.day <= feature->MonthDay());
        if (entry.day == feature->MonthDay() + 1) _nextGift = gift;
    }
    first.SetActive(false);
}

/// First the day's reward flies, then that of the month.
void WeeklyCalendarPopupController::OnClaimClick() {
    auto* feature = GetFeature<WeeklyCalendarFeature>();
    if (!feature->CanClaim()) return View()->Close();
    const int day = feature->Day();
    const auto next = feature->GetNextReward();
    View()->_claimButton->Object().SetActive(false);
    View()->_closeButton->SetInteractable(false);
    WeeklyCalendarDayView& card = *_days[static_cast<size_t>(day)];
    card.SetDayState(day + 1);
    card.PlayClaimAnim();
    GrowMonthProgress(*View()->_monthProgress, feature->MonthDay() + 1, RewardCalendar::MonthDays);
    CollectReward(
        next.day, *card._packageView, [feature] { feature->Claim(); }, WhileAlive([this, month = next.month] {
            if (!_nextGift) return Leave();
            _nextGift->AnimateComplete();
            CollectReward(month, _nextGift->Reward(), {}, WhileAlive([this] { Leave(); }));
        }));
}

void WeeklyCalendarPopupController::Leave() {
    View()->Close();
    GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::RewardCalendar);
}

}  // namespace vantrel

#include "game/pastimes/daily/daily_challenge_calendar_popup.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "engine/ui/layout_group.h"
#include "framework/platform/feedback.h"
#include "game/goods/shop/shop_feature.h"

namespace vantrel {

namespace {

std::string MonthName(DailyChallenge::Day day) {
    constexpr const char* names[] = {"January", "February", "March",     "April",   "May",      "June",
                                     "July",    "August",   "September", "October", "November", "December"};
    return names[static_cast<unsigned>(day.month()) - 1];
}

/// Most months need five rows, some a sixth.
void ShareRoomBetweenWeeks(SceneObject& days) {
    constexpr size_t week = 7, usual = 5;
    auto& grid = *days.Get<LayoutGroup>();
    const auto isShown = [](const auto& day) { return day->IsActiveSelf(); };
    const auto count = static_cast<size_t>(std::ranges::count_if(days.Children(), isShown));
    const auto weeks = static_cast<float>(std::max((count + week - 1) / week, usual));
    grid.SetCellSize(
        {grid.CellSize().x, (days.Rect()->Size().y + grid.Spacing().y) / weeks - grid.Spacing().y});
}

}  // namespace

void DailyChallengeDayView::Show(int day, DayViewButtonState state) {
    SetState(static_cast<int>(state));
    _dayLabel->SetText(std::to_string(day));
    _completedTick->SetActive(state == DayViewButtonState::Completed);
    _button->SetInteractable(state == DayViewButtonState::Available);
}

void DailyChallengeDayView::AnimateCompleted(std::function<void()> onComplete) {
    constexpr float glowTime = 0.4f, tickTime = 0.8f;
    Tweens& tweens = *Engine().tweens;
    _glowButton->SetActive(true);
    _glowButton->SetLocalScale(0);
    tweens.Scale(*_glowButton, 1, glowTime)->SetEase(Ease::OutBack)->OnComplete([=, this, &tweens] {
        SetState(static_cast<int>(DayViewButtonState::Completed));
        _completeFX->Play();
        PlaySound("sfx_tick");
        PlaySound("sfx_star", 0.1f);
        _completedTick->SetActive(true);
        _completedTick->SetLocalScale(0);
        tweens.Scale(*_glowButton, 0, glowTime)->SetDelay(glowTime);
        tweens.Scale(*_completedTick, 1, tickTime)->SetEase(Ease::OutElastic)->OnComplete(onComplete);
    });
}

void PlayDailyChallengePopupController::OnViewLoaded() {
    auto* feature = GetFeature<DailyChallengeFeature>();
    PlayDailyChallengePopupView& view = *View();
    _today = feature->GetUtcToday();
    view._monthNameLabel->Translate(MonthName(_today));
    CreateDays();
    CreateMilestones();
    Listen(view._playButton->_button, [this] { Play(); });
    Listen(view._playButton->_watchAdButton, [this, feature] {
        feature->PlayDailyChallengeAfterAd(_offered, WhileAlive([this] { View()->Close(); }));
    });
    // What is open is another month's page, or offers yesterday's level: a new one comes in its place.
    Listen(feature->OnStateUpdated, [this, feature] {
        if (feature->GetUtcToday() == _today) return ShowTry();
        Closed = [feature] { feature->ShowPlayPopup(); };
        View()->Close();
    });

    size_t lastAvailable = _dayViews.size();
    for (size_t i = 0; i < _dayViews.size(); ++i) {
        const auto day = _today.year() / _today.month() / static_cast<int>(i + 1);
        if (feature->GetDayState(day) == DayViewButtonState::Available) lastAvailable = i;
    }
    const bool hasAvailableDays = lastAvailable < _dayViews.size();
    view._returnTomorrowLabel->Object().Parent()->SetActive(!hasAvailableDays);
    if (!hasAvailableDays) view._returnTomorrowLabel->SetTime(feature->GetTimeLeft());
    view._playDayLabel->Object().SetActive(hasAvailableDays);
    view._playButton->Object().SetActive(hasAvailableDays);
    if (hasAvailableDays) SelectDay(lastAvailable);

    constexpr float untilItCanBeSeen = 0.6f;
    view.Engine().tweens->DelayedCall(&view, untilItCanBeSeen,
                                      [this] { _dayToAnimate ? TryAnimateCompleted() : PayMilestones(); });
}

void PlayDailyChallengePopupController::CreateMilestones() {
    const auto* feature = GetFeature<DailyChallengeFeature>();
    const int days = DailyChallenge::DaysInMonth(_today);
    View()->_milestoneProgress->Show(_completedAmount, days);
    SceneObject& first = View()->_milestone->Object();
    for (int i = 0; i < DailyChallenge::MilestonesCount; ++i) {
        const int value = DailyChallenge::MilestoneDays(i, _today);
        auto& milestone = *first.Copy(first.Parent()).Get<MonthGiftView>();
        milestone.Show(value, static_cast<float>(value) / static_cast<float>(days),
                       feature->GetMilestoneReward(i), feature->IsMilestonePaid(i));
        _milestoneViews.push_back(milestone);
    }
    first.SetActive(false);
}

/// Weeks begin on Monday.
void PlayDailyChallengePopupController::CreateDays() {
    const auto* feature = GetFeature<DailyChallengeFeature>();
    const std::chrono::weekday firstWeekday{std::chrono::sys_days(_today.year() / _today.month() / 1)};
    SceneObject& placeholder = *View()->_placeholderPrefab;
    for (unsigned i = 1; i < firstWeekday.iso_encoding(); ++i) placeholder.Copy(placeholder.Parent());
    placeholder.SetActive(false);
    _completedAmount = feature->CompletedDays();
    SceneObject& first = View()->_dayViewPrefab->Object();
    for (int i = 1; i <= DailyChallenge::DaysInMonth(_today); ++i) {
        const auto date = _today.year() / _today.month() / i;
        auto& day = *first.Copy(first.Parent()).Get<DailyChallengeDayView>();
        day._selected->SetActive(false);
        if (feature->CompletedDay() == date) {
            day.Show(i, DayViewButtonState::Available);
            day._button->SetInteractable(false);
            _dayToAnimate = _dayViews.size();
            --_completedAmount;
        } else {
            day.Show(i, feature->GetDayState(date));
            Listen(day._button, [this, index = _dayViews.size()] { SelectDay(index); });
        }
        _dayViews.push_back(day);
    }
    first.SetActive(false);
    ShareRoomBetweenWeeks(*first.Parent());
}

void PlayDailyChallengePopupController::TryAnimateCompleted() {
    GetFeature<DailyChallengeFeature>()->RemoveCompletedDay();
    _dayViews[*_dayToAnimate]->AnimateCompleted([this] { GrowProgress(); });
}

/// The bar grows by one day.
void PlayDailyChallengePopupController::GrowProgress() {
    ++_completedAmount;
    View()
        ->_milestoneProgress->Grow(_completedAmount, DailyChallenge::DaysInMonth(_today))
        ->OnComplete([this] { PayMilestones(); });
}

/// Milestones are paid one after the other, each from its place on the bar. What is left of the month before
/// waits at the bar's beginning, and is gone once it is paid.
void PlayDailyChallengePopupController::PayMilestones() {
    auto* feature = GetFeature<DailyChallengeFeature>();
    const auto next = feature->WaitingMilestone();
    if (!next) return;
    const Items reward = feature->GetMilestoneReward(next->number);
    const bool isLeftOver = next->month.month() != _today.month();
    MonthGiftView& gift =
        isLeftOver ? *View()->_milestone : *_milestoneViews[static_cast<size_t>(next->number)];
    if (isLeftOver) {
        constexpr float smaller = 0.75f, start = 0.025f;  // there is little room before the first one
        gift.Object().SetActive(true);
        gift.Object().SetLocalScale(smaller);
        gift.Show(DailyChallenge::MilestoneDays(next->number, next->month), start, reward, false);
    }
    gift.Give(
        reward, [feature, next] { feature->PayMilestone(*next); }, WhileAlive([this] {
            View()->_milestone->Object().SetActive(false);
            PayMilestones();
        }));
}

void PlayDailyChallengePopupController::SelectDay(size_t index) {
    if (_dayViews[index]->_selected->IsActiveSelf()) return;
    const int number = static_cast<int>(index) + 1;
    GetFeature<DailyChallengeFeature>()->SetChallengeDate(_today.year() / _today.month() / number);
    for (size_t i = 0; i < _dayViews.size(); ++i) _dayViews[i]->_selected->SetActive(i == index);
    View()->_playDayLabel->Translate(
        "Play {0} {1}", std::vector<std::string>{Localized(MonthName(_today)), std::to_string(number)});
    ShowTry();
    View()->_buttonsAnimator->SetTrigger("In");
}

void PlayDailyChallengePopupController::ShowTry() {
    const auto* feature = GetFeature<DailyChallengeFeature>();
    _offered = feature->NextTry();
    View()->_playButton->Show(_offered.Price(), feature->IsPlayLevelAdAvailable());
    View()->_playButton->ShowFreeTries(_offered.freeLeft, _offered.freeTotal);
}

void PlayDailyChallengePopupController::Play() {
    if (GetFeature<DailyChallengeFeature>()->PlayDailyChallenge(_offered)) return View()->Close();
    GetFeature<ShopFeature>()->OfferCoins(View()->_playButton->Object(), OutOfCoinsReason::DailyChallenge);
}

}  // namespace vantrel

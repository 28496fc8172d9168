#include "game/pastimes/daily/daily_challenge_week_popup.h"

#include "engine/animation/tweens.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/goods/rewards/on_screen.h"
#include "game/pastimes/daily/daily_challenge_feature.h"

namespace vantrel {

void CalendarDayView::SetCompleted(bool isCompleted) {
    _activeFrame->SetActive(false);
    _completeFrame->SetActive(isCompleted);
    _completedTick->SetActive(isCompleted);
}

void CalendarDayView::SetActive() {
    SetCompleted(false);
    _activeFrame->SetActive(true);
}

void CompleteDailyChallengePopupController::After(float seconds, std::function<void()> next) {
    View()->Engine().tweens->DelayedCall(View(), seconds, std::move(next));
}

void CompleteDailyChallengePopupController::OnViewLoaded() {
    constexpr float untilItCanBeSeen = 0.7f;
    CompleteDailyChallengePopupView& view = *View();
    const auto* feature = GetFeature<DailyChallengeFeature>();
    const auto week = DailyChallenge::WeekOf(_day);
    size_t completedBefore = 0, current = 0;
    for (size_t i = 0; i < week.size(); ++i) {
        const bool isCompleted = feature->GetDayState(week[i]) == DayViewButtonState::Completed;
        if (week[i] == _day)
            current = i;
        else
            completedBefore += isCompleted;
        view._dayViews[i]->SetCompleted(isCompleted);
    }
    _isWeekCompleted = feature->WaitingWeekReward().Any();
    for (size_t i = 0; i < view._completedTicks.size(); ++i)
        view._completedTicks[i]->SetActive(i < completedBefore);
    view._dayViews[current]->SetActive();
    view._rewardGroup->SetActive(false);
    view._packageView->Show({});
    Listen(view._claimButton, [this] { OnClaimRewardClick(); });
    After(untilItCanBeSeen, [this, current, completedBefore] {
        PlayDayCompletedAnimation(*View()->_dayViews[current], *View()->_completedTicks[completedBefore]);
    });
}

/// The day is stamped, and its tick takes the next free place.
void CompleteDailyChallengePopupController::PlayDayCompletedAnimation(CalendarDayView& day,
                                                                      SceneObject& place) {
    constexpr float stampTime = 0.35f, pause = 0.25f, jumpTime = 0.8f, jumpPower = 260;
    day.SetCompleted(true);
    Tweens& tweens = *View()->Engine().tweens;
    SceneObject& tick = *day._completedTick;
    tick.SetLocalScale(2.6f);
    tweens.Scale(tick, 1, stampTime)->SetEase(Ease::InCubic)->OnComplete([this, &day, &place, &tweens] {
        PlaySound("sfx_tick");
        Vibrate(VibrationTarget::LobbyFeatureGained);
        tweens.PunchScale(day.Object(), {0.16f, 0.16f}, 0.4f, 3);
        SceneObject& flying = CopyOnto(View()->Object(), *day._completedTick);
        const Vec3 world = place.WorldPosition();
        const Vec2 target = View()->Object().ToLocal({world.x, world.y});
        tweens.Scale(flying, 1.5f, jumpTime / 2)->SetDelay(pause)->SetLoops(2, true);
        tweens.RotateBy(flying, -360, jumpTime)->SetDelay(pause);
        tweens.JumpLocal(flying, {target.x, target.y, 0}, jumpPower, jumpTime)
            ->SetDelay(pause)
            ->OnComplete([this, &flying, &place] {
                flying.Destroy();
                LandTick(place);
            });
    });
}

void CompleteDailyChallengePopupController::LandTick(SceneObject& place) {
    constexpr float waveStep = 0.07f, untilChest = 0.8f;
    CompleteDailyChallengePopupView& view = *View();
    Tweens& tweens = *view.Engine().tweens;
    place.SetActive(true);
    view._sparks->Object().SetWorldPosition(place.WorldPosition());
    view._sparks->Play();
    PlaySound("sfx_star");
    tweens.PunchScale(place, {0.5f, 0.5f}, 0.5f, 3);
    tweens.PunchScale(*view._chest, {0.1f, 0.1f}, 0.4f, 3);
    if (!_isWeekCompleted) return CloseSoon();
    for (size_t i = 0; i < view._completedTicks.size(); ++i) {
        tweens.PunchScale(*view._completedTicks[i], {0.5f, 0.5f}, 0.4f, 2)
            ->SetDelay(0.4f + waveStep * static_cast<float>(i));
    }
    After(untilChest, [this] { OpenChest(); });
}

/// The chest jumps to the middle, twice as large, and covers the week.
void CompleteDailyChallengePopupController::OpenChest() {
    constexpr float jumpTime = 0.7f, jumpPower = 200;
    CompleteDailyChallengePopupView& view = *View();
    Tweens& tweens = *view.Engine().tweens;
    auto& group = *view._rewardGroup->Get<CanvasGroup>();
    view._rewardGroup->SetActive(true);
    group.SetAlpha(0);
    tweens.Fade(group, 1, view._fadeTime);
    tweens.Scale(*view._chest, 2, jumpTime);
    const Vec3 middle = view._rewardGroup->Find("middle")->WorldPosition();
    const Vec2 place = view._chest->Parent()->ToLocal({middle.x, middle.y});
    tweens.JumpLocal(*view._chest, {place.x, place.y, 0}, jumpPower, jumpTime)->OnComplete([this] {
        constexpr float untilCards = 0.3f, untilButton = 0.9f;
        View()->_chestAnimator->Play("Open");
        View()->_confetti->Play();
        PlaySound("sfx_chest");
        Vibrate(VibrationTarget::LobbyFeatureGained);
        After(untilCards, [this] {
            View()->_packageView->Deal(GetFeature<DailyChallengeFeature>()->WaitingWeekReward());
        });
        After(untilButton, [this] { View()->_claimButton->Object().SetActive(true); });
    });
}

void CompleteDailyChallengePopupController::OnClaimRewardClick() {
    View()->_claimButton->Object().SetActive(false);
    auto* feature = GetFeature<DailyChallengeFeature>();
    CollectReward(
        feature->WaitingWeekReward(), *View()->_packageView, [feature] { feature->DepositWeekReward(); },
        WhileAlive([this] { View()->Close(); }));
}

void CompleteDailyChallengePopupController::CloseSoon() {
    After(View()->_popupCloseDelay, [this] { View()->Close(); });
}

}  // namespace vantrel

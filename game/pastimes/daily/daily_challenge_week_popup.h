#pragma once

#include "engine/animation/animator.h"
#include "engine/render/particle_system.h"
#include "framework/popups/popup_controller.h"
#include "game/goods/rewards/package_view_v2.h"
#include "game/pastimes/daily/daily_challenge.h"

namespace vantrel {

/// A day of the week.
class CalendarDayView : public BaseView {
public:
    Ref<SceneObject> _activeFrame, _completeFrame, _completedTick;

    void SetCompleted(bool isCompleted);
    /// Marks the day that is about to get its tick.
    void SetActive();

    BOOST_DESCRIBE_CLASS(CalendarDayView, (BaseView), (_activeFrame, _completeFrame, _completedTick), (), ())
};

class CompleteDailyChallengePopupView : public BasePopupView {
public:
    std::vector<Ref<CalendarDayView>> _dayViews;  ///< from Monday on
    /// On the way to the chest, which opens with the last one.
    std::vector<Ref<SceneObject>> _completedTicks;
    Ref<SceneObject> _chest, _rewardGroup;
    Ref<Animator> _chestAnimator;
    Ref<PackageViewV2> _packageView;
    Ref<ExtendedButton> _claimButton;
    Ref<ParticleSystem> _sparks, _confetti;
    float _fadeTime = 0.4f;  ///< in which the chest darkens the week behind it
    float _popupCloseDelay = 0.7f;

    static constexpr FieldNote fieldNotes[] = {{.field = "_dayViews", .least = 7},
                                               {.field = "_completedTicks", .least = 7}};

    BOOST_DESCRIBE_CLASS(CompleteDailyChallengePopupView, (BasePopupView),
                         (_dayViews, _completedTicks, _chest, _rewardGroup, _chestAnimator, _packageView,
                          _claimButton, _sparks, _confetti, _fadeTime, _popupCloseDelay),
                         (), ())
};

/// Celebrates a completed day in its week: its tick jumps into the row of ticks, and with the seventh the
/// chest behind them opens.
class CompleteDailyChallengePopupController : public BasePopupController<CompleteDailyChallengePopupView> {
public:
    explicit CompleteDailyChallengePopupController(DailyChallenge::Day day) : _day(day) {
        DefaultAssetName = "CompleteDailyChallengePopup";
    }

protected:
    void OnViewLoaded() override;

private:
    void PlayDayCompletedAnimation(CalendarDayView& day, SceneObject& place);
    void LandTick(SceneObject& place);
    void OpenChest();
    void OnClaimRewardClick();
    void CloseSoon();
    void After(float seconds, std::function<void()> next);

    const DailyChallenge::Day _day;
    bool _isWeekCompleted = false;
};

}  // namespace vantrel

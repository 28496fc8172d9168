#pragma once

#include "engine/animation/animator.h"
#include "engine/render/particle_system.h"
#include "engine/ui/image.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/goods/shop/try_button_view.h"
#include "game/pastimes/calendar/month_gift_view.h"
#include "game/pastimes/daily/daily_challenge.h"
#include "game/pastimes/daily/daily_challenge_feature.h"

namespace vantrel {

/// A day of the month. Its view states are those of `DayViewButtonState`.
class DailyChallengeDayView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<Label> _dayLabel;
    Ref<SceneObject> _selected, _completedTick, _glowButton;
    Ref<ParticleSystem> _completeFX;

    void Show(int day, DayViewButtonState state);
    /// Lets the tick grow over the day that has earned it.
    void AnimateCompleted(std::function<void()> onComplete);

    BOOST_DESCRIBE_CLASS(DailyChallengeDayView, (BaseView),
                         (_button, _dayLabel, _selected, _completedTick, _glowButton, _completeFX), (), ())
};

class PlayDailyChallengePopupView : public BasePopupView {
public:
    Ref<ExtendedText> _monthNameLabel, _playDayLabel;
    Ref<DailyChallengeDayView> _dayViewPrefab;  ///< copied for each day
    Ref<SceneObject> _placeholderPrefab;        ///< copied for each weekday before the first
    Ref<MonthGiftView> _milestone;              ///< copied for each milestone
    Ref<MonthProgressView> _milestoneProgress;
    Ref<TryButtonView> _playButton;
    Ref<Animator> _buttonsAnimator;           ///< "In" stirs the button for another day
    Ref<TimerTextMesh> _returnTomorrowLabel;  ///< when all days are done

    BOOST_DESCRIBE_CLASS(PlayDailyChallengePopupView, (BasePopupView),
                         (_monthNameLabel, _playDayLabel, _dayViewPrefab, _placeholderPrefab, _milestone,
                          _milestoneProgress, _playButton, _buttonsAnimator, _returnTomorrowLabel),
                         (), ())
};

/// Shows the month, and lets the player choose a day to play. The day that was completed last is still open
/// when it comes, and gets its tick before the player's eyes. Then the gifts fly that the month has reached.
class PlayDailyChallengePopupController : public BasePopupController<PlayDailyChallengePopupView> {
public:
    PlayDailyChallengePopupController() { DefaultAssetName = "DailyChallengeCalendarPopup"; }

protected:
    void OnViewLoaded() override;

private:
    void CreateMilestones();
    void CreateDays();
    void SelectDay(size_t index);
    void ShowTry();
    void Play();
    void TryAnimateCompleted();
    void GrowProgress();
    void PayMilestones();

    DailyChallenge::Day _today{};
    std::vector<Ref<DailyChallengeDayView>> _dayViews;
    std::vector<Ref<MonthGiftView>> _milestoneViews;
    std::optional<size_t> _dayToAnimate;
    int _completedAmount = 0;
    DailyTry _offered;
};

}  // namespace vantrel

#pragma once

#include "engine/animation/animator.h"
#include "engine/render/particle_system.h"
#include "engine/scene/named_calls.h"
#include "engine/ui/image.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/goods/rewards/package_view_v2.h"
#include "game/pastimes/calendar/month_gift_view.h"

namespace vantrel {

/// A day of the week, with its reward.
class WeeklyCalendarDayView : public BaseView, public INamedCalls {
public:
    /// Shows how far the week is. Days before the current one are claimed.
    void SetDayState(int currentDayIndex);
    void PlayAppearAnimation();
    /// Stamps the day, and calls back when that is over.
    void PlayClaimAnim(std::function<void()> onComplete);
    /// Its clip says when the stamp comes down.
    std::vector<NamedMethod> NamedMethods() override {
        return {{"OnStamped", [this] { OnStamped(); }}};
    }

    int _dayIndex = 0;
    Ref<ExtendedText> _dayTitle;
    Ref<SceneObject> _dayClaimed, _dayCurrent;
    Ref<PackageViewV2> _packageView;
    Ref<ParticleSystem> _sparkleParticles;
    Ref<Animator> _dayChangeAnimation;
    std::string _completedAnimName;  ///< the clip of a day that is claimed
    float _appearDelay = 0.2f;
    Items _items;  ///< its own reward, for when the server has none

private:
    void OnStamped();

    BOOST_DESCRIBE_CLASS(WeeklyCalendarDayView, (BaseView),
                         (_dayIndex, _dayTitle, _dayClaimed, _dayCurrent, _packageView, _sparkleParticles,
                          _dayChangeAnimation, _completedAnimName, _appearDelay, _items),
                         (), ())
};

class WeeklyCalendarPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _claimButton;
    Ref<TimerTextMesh> _returnTomorrowLabel;  ///< says when the next reward comes, and how long it waits
    std::vector<Ref<WeeklyCalendarDayView>> _days;
    std::vector<Ref<MonthGiftView>> _monthDays;  ///< for when the server has none; else copies of the first
    Ref<MonthProgressView> _monthProgress;

    static constexpr FieldNote fieldNotes[] = {{.field = "_days", .least = 7},
                                               {.field = "_monthDays", .least = 1}};

    BOOST_DESCRIBE_CLASS(WeeklyCalendarPopupView, (BasePopupView),
                         (_claimButton, _returnTomorrowLabel, _days, _monthDays, _monthProgress), (), ())
};

/// Shows the week and the month, and lets the player take the day's reward: first that, then what the month
/// adds to it.
class WeeklyCalendarPopupController : public BasePopupController<WeeklyCalendarPopupView> {
public:
    WeeklyCalendarPopupController() { DefaultAssetName = "WeeklyCalendarPopup"; }

protected:
    void OnViewLoaded() override;

private:
    void UpdateDaysState();
    void CreateMonthDays();
    void ShowNextDay();
    void OnClaimClick();
    void GiveDay(const WeeklyCalendarDayView& card);
    void GiveMonthGift();
    void Leave();

    Ref<MonthGiftView> _monthGift;  ///< of the current day, which has none on most
};

}  // namespace vantrel

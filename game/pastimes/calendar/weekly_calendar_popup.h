#pragma once

#include "engine/render/particle_system.h"
#include "engine/ui/image.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/reward_cards_view.h"
#include "game/pastimes/calendar/month_gift_view.h"

namespace vantrel {

/// A day of the week, with its reward.
class WeeklyCalendarDayView : public BaseView {
public:
    /// Days before the current one are claimed.
    void SetDayState(int currentDayIndex);
    /// It is stamped.
    void PlayClaimAnim();

    int _dayIndex = 0;
    Ref<ExtendedText> _dayTitle;
    Ref<SceneObject> _dayClaimed, _dayCurrent;
    Ref<RewardCardsView> _packageView;
    Ref<ParticleSystem> _sparkleParticles;

    BOOST_DESCRIBE_CLASS(WeeklyCalendarDayView, (BaseView),
                         (_dayIndex, _dayTitle, _dayClaimed, _dayCurrent, _packageView, _sparkleParticles),
                         (), ())
};

class WeeklyCalendarPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _claimButton;
    Ref<WeeklyCalendarDayView> _day;  ///< copied for each of the seven
    Ref<MonthGiftView> _monthDay;     ///< copied for each day of the month that brings something
    Ref<Image> _monthProgress;

    BOOST_DESCRIBE_CLASS(WeeklyCalendarPopupView, (BasePopupView),
                         (_claimButton, _day, _monthDay, _monthProgress), (), ())
};

/// Shows the week and the month, and pays the day.
class WeeklyCalendarPopupController : public BasePopupController<WeeklyCalendarPopupView> {
public:
    WeeklyCalendarPopupController() { DefaultAssetName = "WeeklyCalendarPopup"; }

protected:
    void OnViewLoaded() override;

private:
    void CreateDays();
    void CreateMonthDays();
    void OnClaimClick();
    void Leave();

    std::vector<Ref<WeeklyCalendarDayView>> _days;
    Ref<MonthGiftView> _nextGift;  ///< what the month adds to the current day, on some
};

}  // namespace vantrel

#pragma once

#include "engine/ui/image.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/localized_text.h"
#include "game/goods/shop/try_button_view.h"
#include "game/pastimes/daily/daily_challenge.h"

namespace vantrel {

/// A day of the month. Its view states are those of `DailyChallengeDayState`.
class DailyChallengeDayView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<Label> _dayLabel;
    Ref<SceneObject> _selected;

    BOOST_DESCRIBE_CLASS(DailyChallengeDayView, (BaseView), (_button, _dayLabel, _selected), (), ())
};

class DailyChallengeCalendarPopupView : public BasePopupView {
public:
    Ref<ExtendedText> _monthNameLabel, _playDayLabel;
    Ref<DailyChallengeDayView> _day;  ///< copied for each day
    Ref<SceneObject> _placeholder;    ///< copied for each weekday before the first
    Ref<SceneObject> _milestone;      ///< copied for each milestone
    Ref<Image> _milestoneProgress;
    Ref<TryButtonView> _playButton;
    Ref<SceneObject> _returnTomorrowLabel;

    BOOST_DESCRIBE_CLASS(DailyChallengeCalendarPopupView, (BasePopupView),
                         (_monthNameLabel, _playDayLabel, _day, _placeholder, _milestone, _milestoneProgress,
                          _playButton, _returnTomorrowLabel),
                         (), ())
};

/// Shows the month, and lets the player choose a day to play.
class DailyChallengeCalendarPopupController : public BasePopupController<DailyChallengeCalendarPopupView> {
public:
    DailyChallengeCalendarPopupController() { DefaultAssetName = "DailyChallengeCalendarPopup"; }

protected:
    void OnViewLoaded() override;

private:
    void CreateMilestones();
    void CreateDays();
    void SelectDay(size_t index);

    std::vector<Ref<DailyChallengeDayView>> _days;
};

}  // namespace vantrel

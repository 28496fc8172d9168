/*
 * Declares three popups around a streak: the start of a cycle, the explanation, and the offer to
 * buy lost wins back. Each pairs a view, which refers to its widgets, with a controller that is
 * given the feature and overrides OnViewLoaded. The controllers take the base class, so either
 * streak can be passed.
 */
#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_label.h"

namespace vantrel {

class BaseStreakFeature;

class WinStreakAnnouncePopupView : public BasePopupView {
public:
    Ref<ExtendedButton> showEventBtn;
    Ref<TimerTextLabel> _timer;

    // A widget reference has to be listed here as well as declared, or the reflection does not
    // know of it.
    BOOST_DESCRIBE_CLASS(WinStreakAnnouncePopupView, (BasePopupView), (showEventBtn, _timer), (), ())
};

/// A cycle has begun.
class WinStreakAnnouncePopupController : public BasePopupController<WinStreakAnnouncePopupView> {
public:
    explicit WinStreakAnnouncePopupController(BaseStreakFeature& feature);

protected:
    void OnViewLoaded() override;

private:
    // Not owned: the feature has to outlive the popup.
    BaseStreakFeature& _feature;
};

class WinStreakInfoPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> closeBtn;

    BOOST_DESCRIBE_CLASS(WinStreakInfoPopupView, (BasePopupView), (closeBtn), (), ())
};

/// How it goes.
class WinStreakInfoPopupController : public BasePopupController<WinStreakInfoPopupView> {
public:
    // Unlike the other two controllers, this one declares no field for the feature.
    explicit WinStreakInfoPopupController(BaseStreakFeature& feature);

protected:
    void OnViewLoaded() override;
};

class KeepYourStreakPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _claimBtn, _watchAdButton;
    Ref<Label> _keepStreakPrice, _lostWins;

    BOOST_DESCRIBE_CLASS(KeepYourStreakPopupView, (BasePopupView),
                         (_claimBtn, _watchAdButton, _keepStreakPrice, _lostWins), (), ())
};

/// Sells a lost streak back. However it closes, there is no second offer.
class KeepYourStreakPopupController : public BasePopupController<KeepYourStreakPopupView> {
public:
    explicit KeepYourStreakPopupController(BaseStreakFeature& feature);

protected:
    void OnViewLoaded() override;

private:
    BaseStreakFeature& _feature;
};

}  // namespace vantrel

#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_label.h"

namespace vantrel {

/// Tells why there is no gift: there was nothing to watch, or it was not watched to its end.
class NoAdsAvailablePopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _closeBtn, _okeyBtn;

    BOOST_DESCRIBE_CLASS(NoAdsAvailablePopupView, (BasePopupView), (_closeBtn, _okeyBtn), (), ())
};

class NoAdsAvailablePopupController : public BasePopupController<NoAdsAvailablePopupView> {
public:
    NoAdsAvailablePopupController() { DefaultAssetName = "NoAdsAvailablePopup"; }

protected:
    void OnViewLoaded() override;
};

/// In the lobby, while there is time without advertisements: how long it lasts.
class NoAdsLobbyButton : public BaseView {
public:
    Ref<TimerTextLabel> _cooldownTimer;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(NoAdsLobbyButton, (BaseView), (_cooldownTimer), (), ())
};

class NoAdsLobbyButtonController : public BaseViewController<NoAdsLobbyButton> {
protected:
    void OnViewLoaded() override;
    void InitializeAutoInTransition() override {}

private:
    void UpdateState();
};

}  // namespace vantrel

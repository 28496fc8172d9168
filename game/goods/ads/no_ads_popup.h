#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"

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

}  // namespace vantrel

#pragma once

#include "framework/popups/popup_controller.h"

namespace vantrel {

/// Tells why there is no gift: there was nothing to watch, or it was not watched to its end.
class NoAdsAvailablePopupView : public BasePopupView {
public:
    BOOST_DESCRIBE_CLASS(NoAdsAvailablePopupView, (BasePopupView), (), (), ())
};

class NoAdsAvailablePopupController : public BasePopupController<NoAdsAvailablePopupView> {
public:
    NoAdsAvailablePopupController() { DefaultAssetName = "NoAdsAvailablePopup"; }
};

}  // namespace vantrel

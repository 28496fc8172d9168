#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

class NoAdsAvailablePopupView : public BasePopupView {
public:
    Ref<ExtendedText> _title, _text;

    BOOST_DESCRIBE_CLASS(NoAdsAvailablePopupView, (BasePopupView), (_title, _text), (), ())
};

/// Tells why there is no gift, or why a reward has not doubled: there was nothing to watch, or it was not
/// watched to its end.
class NoAdsAvailablePopupController : public BasePopupController<NoAdsAvailablePopupView> {
public:
    NoAdsAvailablePopupController(bool isToDouble, bool hadVideo)
        : _isToDouble(isToDouble), _hadVideo(hadVideo) {
        DefaultAssetName = "NoAdsAvailablePopup";
    }

protected:
    void OnViewLoaded() override {
        if (_isToDouble) View()->_title->Translate("Not doubled");
        if (!_hadVideo)
            View()->_text->Translate("There is no video right now. Please try again later.");
        else if (_isToDouble)
            View()->_text->Translate(
                "It doubles when the video has run to its end. What you have won is yours.");
    }

private:
    const bool _isToDouble, _hadVideo;
};

}  // namespace vantrel

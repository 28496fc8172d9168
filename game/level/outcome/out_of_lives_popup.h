#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_mesh.h"

namespace vantrel {

class OutOfLivesPopupView : public BasePopupView {
public:
    Ref<TimerTextMesh> _nextLifeTimer;
    Ref<ExtendedButton> _refillButton, _refillWatchAdButton;
    Ref<Label> _refillPriceLabel;

    BOOST_DESCRIBE_CLASS(OutOfLivesPopupView, (BasePopupView),
                         (_nextLifeTimer, _refillButton, _refillWatchAdButton, _refillPriceLabel), (), ())
};

/// Offers new lives, and leaves as soon as there is one, wherever it comes from.
class OutOfLivesPopupController : public BasePopupController<OutOfLivesPopupView> {
public:
    OutOfLivesPopupController() { DefaultAssetName = "OutOfLivesPopup"; }

protected:
    void OnViewLoaded() override;

private:
    bool _isLeaving = false;
};

}  // namespace vantrel

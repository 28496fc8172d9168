#pragma once

#include "engine/text/label.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

class BaseStreakFeature;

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

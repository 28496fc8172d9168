#pragma once

#include "engine/ui/input_field.h"
#include "engine/ui/toggle.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

class RateUsPopupView : public BasePopupView {
public:
    std::vector<Ref<Toggle>> _stars;
    Ref<ExtendedText> _question;

    BOOST_DESCRIBE_CLASS(RateUsPopupView, (BasePopupView), (_stars, _question), (), ())
};

/// Asks for one to five stars. The first touch counts, and whoever is happy is thanked.
class RateUsPopupController : public BasePopupController<RateUsPopupView> {
public:
    RateUsPopupController() { DefaultAssetName = "RateUsPopup"; }

protected:
    void OnViewLoaded() override;

private:
    void StarSelected(size_t index);
};

class RateUsFeedbackPopupView : public BasePopupView {
public:
    Ref<InputField> _feedbackTxt;
    Ref<ExtendedButton> _sendBtn;

    BOOST_DESCRIBE_CLASS(RateUsFeedbackPopupView, (BasePopupView), (_feedbackTxt, _sendBtn), (), ())
};

class RateUsFeedbackPopupController : public BasePopupController<RateUsFeedbackPopupView> {
public:
    RateUsFeedbackPopupController() { DefaultAssetName = "RateUsFeedbackPopup"; }

protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel

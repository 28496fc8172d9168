#pragma once

#include "framework/controllers/base_view_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

class TimeBoosterButtonView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<Label> _priceText;
    Ref<ExtendedText> _secondsText;
    int _secondsToAdd = 15, _price = 100;  ///< in coins

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(TimeBoosterButtonView, (BaseView),
                         (_button, _priceText, _secondsText, _secondsToAdd, _price), (), ())
};

/// Sells seconds in a level that has to be won in time.
class TimeBoosterButtonController : public BaseViewController<TimeBoosterButtonView> {
public:
    /// Raised with the seconds that were paid for.
    Event<int> OnClick;

protected:
    void OnViewLoaded() override;

private:
    void OnBoosterClick();

    double _debounceUntil = 0;  ///< after each sale
};

}  // namespace vantrel

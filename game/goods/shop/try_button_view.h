#pragma once

#include "framework/ui/base_view.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

/// Starts a try of something that is not free every time, and says what it costs.
class TryButtonView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<ExtendedButton> _watchAdButton;  ///< pays it with an advertisement
    Ref<SceneObject> _freeText, _priceGroup;
    Ref<Label> _priceLabel;

    /// Shows the price in coins; 0 for a free try.
    void Show(int64_t price, bool canWatchAd);
    /// Shows how many free tries are left, where there can be more than one.
    void ShowFreeTries(int left, int total);

    BOOST_DESCRIBE_CLASS(TryButtonView, (BaseView),
                         (_button, _watchAdButton, _freeText, _priceGroup, _priceLabel), (), ())
};

}  // namespace vantrel

#pragma once

#include "framework/ui/base_view.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

class DailyChallengeFeature;

/// Starts a try of the selected day, and says what it costs.
class TryButtonView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<ExtendedButton> _watchAdButton;  ///< pays it with an advertisement
    Ref<SceneObject> _freeText, _priceGroup;
    Ref<Label> _priceLabel;

    void Show(const DailyChallengeFeature& feature);
    /// False, with a word about it, when the coins do not suffice.
    bool Play(DailyChallengeFeature& feature);

    BOOST_DESCRIBE_CLASS(TryButtonView, (BaseView),
                         (_button, _watchAdButton, _freeText, _priceGroup, _priceLabel), (), ())
};

}  // namespace vantrel

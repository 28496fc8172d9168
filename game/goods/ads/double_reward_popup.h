#pragma once

#include "framework/popups/popup_controller.h"

namespace vantrel {

class DoubleRewardPopupView : public BasePopupView {
    BOOST_DESCRIBE_CLASS(DoubleRewardPopupView, (BasePopupView), (), (), ())
};

/// Shows a "×2" that comes and goes by itself over a reward that has just doubled.
class DoubleRewardPopupController : public BasePopupController<DoubleRewardPopupView> {
public:
    DoubleRewardPopupController() { DefaultAssetName = "DoubleRewardPopup"; }

protected:
    void OnInTransitionComplete() override { View()->Close(); }
};

}  // namespace vantrel

#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

class ShopPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _closeBtn;

    BOOST_DESCRIBE_CLASS(ShopPopupView, (BasePopupView), (_closeBtn), (), ())
};

/// The shop above a level or another popup.
class ShopPopupController : public BasePopupController<ShopPopupView> {
public:
    ShopPopupController() { DefaultAssetName = "ShopPopup"; }

protected:
    void OnViewLoaded() override {
        Listen(View()->_closeBtn, [this] { View()->Close(); });
    }
};

}  // namespace vantrel

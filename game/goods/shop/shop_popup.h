#pragma once

#include "framework/popups/popup_controller.h"

namespace vantrel {

class ShopPopupView : public BasePopupView {
public:
    BOOST_DESCRIBE_CLASS(ShopPopupView, (BasePopupView), (), (), ())
};

/// Shows the shop above a level or another popup.
class ShopPopupController : public BasePopupController<ShopPopupView> {
public:
    ShopPopupController() { DefaultAssetName = "ShopPopup"; }
};

}  // namespace vantrel

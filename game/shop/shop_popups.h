/*
 * Declares two popups, the shop and the question before a payment, each as a view with its widgets
 * and a controller that fills and wires it. A controller names its asset in the constructor and
 * does its work in OnViewLoaded, when the widgets can be reached.
 */
#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/rewards/reward_cards_view.h"
#include "game/shop/shop_feature.h"

namespace vantrel {

class ShopPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _closeBtn;

    // Reflection sees only the members listed here, so a new widget field must be added to the
    // list as well.
    BOOST_DESCRIBE_CLASS(ShopPopupView, (BasePopupView), (_closeBtn), (), ())
};

/// The shop above a level or another popup.
class ShopPopupController : public BasePopupController<ShopPopupView> {
public:
    ShopPopupController() { DefaultAssetName = "ShopPopup"; }

protected:
    void OnViewLoaded() override;
};

class PurchaseConfirmPopupView : public BasePopupView {
public:
    Ref<ExtendedText> _title;
    Ref<RewardCardsView> _packageView;
    Ref<ExtendedButton> _buyButton, _closeBtn;

    BOOST_DESCRIBE_CLASS(PurchaseConfirmPopupView, (BasePopupView),
                         (_title, _packageView, _buyButton, _closeBtn), (), ())
};

/// Nobody spends money by a slip of the finger.
class PurchaseConfirmPopupController : public BasePopupController<PurchaseConfirmPopupView> {
public:
    PurchaseConfirmPopupController(ShopProductData product, std::function<void()> onConfirm)
        : _product(std::move(product)), _onConfirm(std::move(onConfirm)) {
        DefaultAssetName = "PurchaseConfirmPopup";
    }

protected:
    void OnViewLoaded() override;

private:
    // A copy of its own, so that the popup doesn't depend on the shop's list, which a new fetch
    // replaces.
    const ShopProductData _product;
    const std::function<void()> _onConfirm;
};

}  // namespace vantrel

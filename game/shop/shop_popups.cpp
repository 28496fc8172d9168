/*
 * Wires the buttons of the two shop popups and fills the confirmation with the product's title,
 * contents and store price.
 */
#include "game/shop/shop_popups.h"

namespace vantrel {

void ShopPopupController::OnViewLoaded() {
    _subscriptions.push_back(View()->_closeBtn->AddListener([this] { View()->Close(); }));
}

void PurchaseConfirmPopupController::OnViewLoaded() {
    View()->_title->Translate(_product.title);
    View()->_packageView->Show(FromGameContentItems(_product.items));
    View()->_buyButton->SetButtonText(_product.storePrice);
    _subscriptions.push_back(View()->_closeBtn->AddListener([this] { View()->Close(); }));
    _subscriptions.push_back(View()->_buyButton->AddListener([this] {
        // Set before Close, so that _onConfirm runs with the closing. The close button leaves
        // Closed alone, and nothing is paid.
        Closed = _onConfirm;
        View()->Close();
    }));
}

}  // namespace vantrel

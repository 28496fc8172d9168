/*
 * Shows the coins and one pack for each product, and passes a tap on a pack to ShopFeature.
 * BaseShopView creates its controller, which copies a template pack for each product, fills the
 * copy through ShopPackView::Show and listens to its button. The coin chip is filled once and then
 * follows the inventory.
 */
#include "game/shop/shop_view.h"

#include "engine/text/number_format.h"
#include "framework/states/tooltip_service.h"
#include "game/inventory/inventory_service.h"
#include "game/shop/components.h"
#include "game/shop/shop_popups.h"
#include "game/shop/try_button_view.h"

namespace vantrel {

void AddShopComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(),
                   {&ClassOf<ShopPackView>(), &ClassOf<BaseShopView>(), &ClassOf<ShopPopupView>(),
                    &ClassOf<PurchaseConfirmPopupView>(), &ClassOf<TryButtonView>()});
}

void ShopPackView::Show(const ShopProductData& product) {
    _productTitle->Translate(product.title);
    _packageView->Show(FromGameContentItems(product.items));
    // Several items are drawn at half size. The scale is only ever lowered here, so Show counts on
    // a fresh copy.
    if (product.items.size() > 1) _packageView->Object().SetLocalScale(0.5f);
    _storePrice->SetText(product.storePrice);
    // Exactly one of the two prices is visible: the store's text for money, the coin group for
    // coins.
    _storePrice->Object().SetActive(!product.IsCoinsPrice());
    _coinPrice->SetText(WithThousands(product.price));
    _coinPriceGroup->SetActive(product.IsCoinsPrice());
}

BaseController* BaseShopView::CreateController(BaseController& parent) {
    return &parent.CreateOver<BaseShopController>(*this);
}

void BaseShopController::OnViewLoaded() {
    auto* inventory = GetService<InventoryService>();
    View()->_coins->Show(inventory->GetAmount(ItemType::Coins));
    _subscriptions.push_back(inventory->Subscribe(
        ItemType::Coins, [this](ItemFeature& coins) { View()->_coins->Show(coins.GetAmount()); }));
    auto* shop = GetFeature<ShopFeature>();
    // The pack in the scene is the pattern; its copies go under the same parent.
    SceneObject& first = View()->_pack->Object();
    for (const ShopProductData& product : shop->Products()) {
        ShopPackView& pack = *first.Copy(first.Parent()).Get<ShopPackView>();
        pack.Show(product);
        pack._purchaseBtn->Object().SetName(product.id);
        // The product is captured by value, so the button still works if the list is fetched anew.
        // The pack is held by reference and must outlive the subscription.
        _subscriptions.push_back(pack._purchaseBtn->AddListener([this, shop, product, &pack] {
            if (!shop->Buy(product))
                GetService<TooltipService>()->ShowTooltip(Localized("Not enough coins!"),
                                                          pack._purchaseBtn->Object());
        }));
    }
    // Hidden after the copying; with no products, no pack is left to see.
    first.SetActive(false);
}

}  // namespace vantrel

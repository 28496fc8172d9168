#include "game/goods/shop/shop_view.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "engine/views/view_files.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/states/fsm.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/premium/premium_feature.h"
#include "game/goods/rewards/reward_text.h"
#include "game/goods/shop/gift_packs.h"
#include "game/goods/shop/offer_popup.h"
#include "game/goods/shop/play_money_store.h"
#include "game/goods/shop/shop_popup.h"
#include "game/goods/shop/try_button_view.h"
#include "game/ground/states/state_ids.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void ShopPackController::OnViewLoaded() {
    ShopPackView& view = *View();
    view._productTitle->Translate(_product.title);
    view._popularRibbon->SetActive(_ribbon == ShopPackRibbon::Popular);
    view._bestValueRibbon->SetActive(_ribbon == ShopPackRibbon::BestValue);
    view._storePrice->SetText(_product.storePrice);
    view._coinPrice->SetText(ShortAmount(_product.price));
    Listen(view._purchaseBtn, [this] { Buy(); });
    Listen(GetFeature<ShopFeature>()->OnPurchaseClaimed, [this](const std::string& productId) {
        if (productId == _product.id) ShowContent();
    });
    ShowContent();
}

void ShopPackController::ShowContent() {
    const auto* shop = GetFeature<ShopFeature>();
    ShopPackView& view = *View();
    const bool isFirstTime = shop->IsFirstTimePurchase(_product), isOwned = shop->IsOwned(_product);
    if (view._packageView) view._packageView->Show(shop->ItemsOf(_product));
    if (view._productValueText)
        view._productValueText->SetText(isFirstTime ? _product.firstPurchase->valueText : _product.valueText);
    if (view._firstTimeBonus) view._firstTimeBonus->SetActive(isFirstTime);
    view._ownedSign->SetActive(isOwned);
    view._storePrice->Object().SetActive(!_product.IsCoinsPrice() && !isOwned);
    view._coinPriceGroup->SetActive(_product.IsCoinsPrice() && !isOwned);
    view._purchaseBtn->SetInteractable(!isOwned);
}

void ShopPackController::Buy() {
    auto* shop = GetFeature<ShopFeature>();
    if (_product.id == PremiumFeature::ProductId) return shop->ShowOffer(_product.id, "PremiumPopup");
    if (!_product.IsCoinsPrice()) return shop->Purchase(_product.id);
    if (!shop->Buy(_product))
        GetService<TooltipService>()->ShowTooltip(Localized("Not enough coins!"), *View()->_coinPriceGroup);
}

BaseController* BaseShopView::CreateController(BaseController& parent) {
    return &parent.CreateOver<BaseShopController>(*this);
}

void BaseShopController::OnViewLoaded() {
    BaseShopView& view = *View();
    Listen(view._scrollSnap->OnSelectionPageChanged, [this](int page) { ShowPage(page); });
    Listen(view._scrollSnap->OnSelectionChangeStart, [this] {
        if (!_isIdleScroll && _idleScroll) _idleScroll->Kill();
    });
    // Whoever comes home from a level may have unlocked more.
    Listen(GetService<ClientFSM>()->OnStateChange, [this](FSMState& state) {
        if (state.StateId() == static_cast<int>(StateId::Lobby)) ShowPacks();
    });
    ShowPacks();
    WaitForNextPage();
}

void BaseShopController::ShowPacks() {
    const ShopGameContent* shop = GetFeature<ShopFeature>()->ShopConfig();
    if (!shop) return;
    const BaseShopView& view = *View();
    for (const ShopCategoryData& category : shop->categories) {
        for (const auto& [name, group] :
             {std::pair("Coins", view._coinsContainer), {"Powerups", view._powerupsContainer}}) {
            if (category.name == name) AddPacks(category.packs, *group, *group->Find("packs"));
        }
    }
    AddPacks(shop->bundles, *view._salesContainer, *view._scrollSnap->Content());
    view._scrollSnap->ArrangePages();
    ShowPage(view._scrollSnap->CurrentPage());
}

void BaseShopController::AddPacks(const std::vector<ShopPackData>& packs, SceneObject& group,
                                  SceneObject& container) {
    const auto* shop = GetFeature<ShopFeature>();
    const auto* user = GetFeature<UserStateFeature>();
    const Engine& engine = View()->Engine();
    int place = 0;
    for (const ShopPackData& pack : packs) {
        const ShopProductData* product = shop->TryGetProduct(pack.shopProduct);
        if (!product || !user->HasReached(pack.unlockLevel)) continue;
        if (!container.Find(product->id)) {
            SceneObject* object = engine.views->Create(View()->GetScene(), pack.packPrefab, &container);
            auto* view = object ? object->Get<ShopPackView>() : nullptr;
            if (!view) continue;
            object->SetName(product->id);
            object->SetSiblingIndex(place);
            Create<ShopPackController>(*product, pack.ribbon).Initialize(*view, true);
            if (!pack.bulletPrefab.empty())
                engine.views->Create(View()->GetScene(), pack.bulletPrefab, View()->_bulletsContainer.Get());
        }
        ++place;
    }
    group.SetActive(place > 0);
}

void BaseShopController::ShowPage(int page) {
    int index = 0;
    for (const auto& bullet : View()->_bulletsContainer->Children())
        bullet->Find("on")->SetActive(index++ == page);
}

void BaseShopController::WaitForNextPage() {
    constexpr float seconds = 4;
    _idleScroll = View()->Engine().tweens->DelayedCall(View(), seconds, [this] {
        HorizontalScrollSnap& pages = *View()->_scrollSnap;
        _isIdleScroll = true;
        if (pages.PagesCount() > 0) pages.ChangePage((pages.CurrentPage() + 1) % pages.PagesCount());
        _isIdleScroll = false;
        WaitForNextPage();
    });
}

}  // namespace vantrel

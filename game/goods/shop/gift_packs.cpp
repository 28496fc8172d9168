#include "game/goods/shop/gift_packs.h"

#include "framework/net/internet_connection_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/premium/premium_feature.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/goods/rewards/offered_button.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/items/item_kinds.h"

namespace vantrel {

BaseController* DailyPackView::CreateController(BaseController& parent) {
    return &parent.CreateOver<DailyPackController>(*this);
}

void DailyPackController::OnViewLoaded() {
    View()->_packageView->Show(View()->_items);
    Listen(View()->_claimBtn, [this] { Claim(); });
    Listen(View()->_watchAdBtn, [this] {
        _isWatching = true;
        UpdateButtons();
        GetFeature<AdsFeature>()->ShowAd("Daily Pack", WhileAlive([this](const Result& result) {
                                             _isWatching = false;
                                             UpdateButtons();
                                             if (result.Success()) Claim();
                                         }));
    });
    // The shop may be there twice, as a page and above a level.
    Listen(GetFeature<ShopFeature>()->OnDailyPackClaimed, [this] { UpdateState(); });
    Listen(GetService<InternetConnectionService>()->OnConnectionSpeedChange,
           [this](ConnectionSpeed) { UpdateButtons(); });
    Listen(GetFeature<PremiumFeature>()->OnPremiumPurchased, [this] { UpdateState(); });
    UpdateState();
    UpdateButtons();
}

/// Nobody gets the gift while its day can't be checked.
void DailyPackController::UpdateButtons() {
    const bool isOpen = !_isWatching && GetService<InternetConnectionService>()->IsConnected();
    SetOffered(*View()->_claimBtn, isOpen);
    SetOffered(*View()->_watchAdBtn, isOpen, "btn_second");
}

void DailyPackController::UpdateState() {
    const int64_t secondsLeft = GetFeature<ShopFeature>()->DailyPackSecondsLeft();
    const bool isFree = GetFeature<PremiumFeature>()->WasPurchased();
    View()->_claimBtn->Object().SetActive(secondsLeft <= 0 && isFree);
    View()->_watchAdBtn->Object().SetActive(secondsLeft <= 0 && !isFree);
    View()->_cooldownTimer->Object().SetActive(secondsLeft > 0);
    if (secondsLeft > 0) View()->_cooldownTimer->SetTime(secondsLeft, WhileAlive([this] { UpdateState(); }));
}

void DailyPackController::Claim() {
    auto* shop = GetFeature<ShopFeature>();
    if (shop->DailyPackSecondsLeft() > 0) return;
    CollectReward(
        View()->_items, *View()->_packageView, [&] { shop->ClaimDailyPack(View()->_items); }, [] {});
}

BaseController* LivesPackView::CreateController(BaseController& parent) {
    return &parent.CreateOver<LivesPackController>(*this);
}

void LivesPackController::OnViewLoaded() {
    // The page stays for a moment when they are full, and another film would bring nothing.
    Listen(GetFeature<LifeItemFeature>()->OnItemUpdate, [this](BaseItemFeature&) {
        View()->_watchAdBtn->SetInteractable(!GetFeature<LifeItemFeature>()->IsFull());
    });
    Listen(View()->_watchAdBtn, [this, lives = GetFeature<LifeItemFeature>()] {
        View()->_watchAdBtn->SetInteractable(false);
        GetFeature<AdsFeature>()->ShowAd(
            "Refill Lives", WhileAlive([this, lives](const Result& result) {
                View()->_watchAdBtn->SetInteractable(true);
                if (result.Failed()) return;
                const Items refill = Some(ItemType::Lives, lives->MaxLives() - lives->GetAmount());
                CollectReward(
                    refill, View()->_watchAdBtn->Object(),
                    [&] { GetService<InventoryService>()->Deposit(refill); }, [] {});
            }));
    });
}

}  // namespace vantrel

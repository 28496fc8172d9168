#include "game/goods/shop/gift_packs.h"

#include "game/goods/ads/ads_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/premium/premium_feature.h"
#include "game/goods/rewards/reward_flight_view.h"
#include "game/goods/shop/shop_feature.h"

namespace vantrel {

BaseController* DailyPackView::CreateController(BaseController& parent) {
    return &parent.CreateOver<DailyPackController>(*this);
}

void DailyPackController::OnViewLoaded() {
    View()->_packageView->Show(View()->_items);
    Listen(View()->_claimBtn, [this] { Claim(); });
    Listen(View()->_watchAdBtn, [this] {
        View()->_watchAdBtn->SetInteractable(false);
        GetFeature<AdsFeature>()->ShowRewarded("Daily Pack", WhileAlive([this](const Result& result) {
                                                   View()->_watchAdBtn->SetInteractable(true);
                                                   if (result.Success()) Claim();
                                               }));
    });
    Listen(GetFeature<PremiumFeature>()->OnPremiumPurchased, [this] { UpdateState(); });
    UpdateState();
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
    const auto pay = [this] {
        GetFeature<ShopFeature>()->ClaimDailyPack(View()->_items);
        UpdateState();
    };
    CollectReward(View()->_items, *View()->_packageView, pay, [] {});
}

BaseController* LivesPackView::CreateController(BaseController& parent) {
    return &parent.CreateOver<LivesPackController>(*this);
}

void LivesPackController::OnViewLoaded() {
    auto* lives = GetFeature<LifeItemFeature>();
    Listen(lives->OnItemUpdate, [this](ItemFeature&) { UpdateVisibility(); });
    Listen(lives->OnInfiniteTimeExpireUpdated, [this] { UpdateVisibility(); });
    Listen(View()->_watchAdBtn, [this, lives] {
        View()->_watchAdBtn->SetInteractable(false);
        GetFeature<AdsFeature>()->ShowRewarded(
            "Refill Lives", WhileAlive([this, lives](const Result& result) {
                View()->_watchAdBtn->SetInteractable(true);
                if (result.Failed()) return;
                Items refill;
                refill._lives = {{lives->MaxLives() - lives->GetAmount()}};
                CollectReward(
                    refill, *View()->_heart, [&] { GetService<InventoryService>()->Deposit(refill); }, [] {});
            }));
    });
    UpdateVisibility();
}

void LivesPackController::UpdateVisibility() {
    const auto* lives = GetFeature<LifeItemFeature>();
    View()->Object().SetActive(lives->GetAmount() <= 1 && !lives->IsInfiniteLives());
}

}  // namespace vantrel

#include "game/level/outcome/out_of_lives_popup.h"

#include "framework/popups/popup_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/goods/rewards/reward_text.h"
#include "game/goods/shop/shop_feature.h"
#include "game/level/outcome/out_of_lives_feature.h"

namespace vantrel {

void OutOfLivesPopupController::OnViewLoaded() {
    auto* feature = GetFeature<OutOfLivesFeature>();
    auto* lives = GetFeature<LifeItemFeature>();
    View()->_refillPriceLabel->SetText(PriceText(feature->GetRefillLivesPrice()));
    View()->_nextLifeTimer->SetTime(lives->RemainingTime());
    ShowLosses();
    Listen(lives->OnItemUpdate, [this](BaseItemFeature& item) {
        if (item.GetAmount() <= 0 || !View() || std::exchange(_isLeaving, true)) return;
        // They are on their way: nobody pays twice.
        for (const auto& button : {View()->_refillButton, View()->_refillWatchAdButton})
            button->SetInteractable(false);
        // Below the shop nobody sees them arrive.
        if (!GetService<PopupService>()->IsActivePeek(*this)) return View()->Close();
        CollectReward(Some(ItemType::Lives, item.GetAmount()), View()->_refillButton->Object(), {},
                      WhileAlive([this] { View()->Close(); }));
    });
    // The shop sells time in which they are infinite, too.
    Listen(lives->OnInfiniteTimeExpireUpdated, [this] {
        if (View() && !std::exchange(_isLeaving, true)) View()->Close();
    });
    Listen(View()->_refillButton, [this, feature] {
        if (feature->TryRefillLives()) return;  // the lives themselves close it
        GetFeature<ShopFeature>()->OfferCoins(View()->_refillButton->Object(), OutOfCoinsReason::RefillLives);
    });
    View()->_refillWatchAdButton->Object().SetActive(feature->IsAdAvailable());
    Listen(View()->_refillWatchAdButton, [feature] { feature->TryRefillLivesOnWatchAd(); });
}

void OutOfLivesPopupController::ShowLosses() {
    View()->_stake->SetActive(!_losses.empty());
    if (_losses.empty()) return;
    View()->_loseItemsGO->Show(_losses);
    RectTransform& frame = *View()->_frame->Rect();
    frame.SetSize(frame.Size() + Vec2{0, View()->_stake->Rect()->Size().y});
}

}  // namespace vantrel

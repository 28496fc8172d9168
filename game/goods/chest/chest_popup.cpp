#include "game/goods/chest/chest_popup.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/chest/chest_item_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/premium/premium_feature.h"

namespace vantrel {

void ChestPopupController::OnViewLoaded() {
    ChestPopupView& view = *View();
    view._packageView->Show({});
    const auto* inventory = GetService<InventoryService>();
    view._chips->Show(inventory->GetAmount(ItemType::Coins), inventory->GetAmount(ItemType::Clovers));
    view._premiumBoostGo->SetActive(GetFeature<PremiumFeature>()->WasPurchased());
    for (const auto& later : {view._openedChestContainer, view._glowChestContainer}) later->SetActive(false);
    for (const auto& later : {view._claimBtn, view._claimDoubleRewardButton})
        later->Object().SetActive(false);
    Listen(view._claimBtn, [this] { Claim(); });
    Listen(view._claimDoubleRewardButton, [this] { WatchAndDouble(); });
}

void ChestPopupController::OnInTransitionComplete() {
    constexpr float rattleTime = 0.7f, rattle = 0.12f;
    SceneObject& chest = *View()->_closedChestContainer;
    View()->Engine().tweens->PunchScale(chest, {rattle, -rattle}, rattleTime)->OnComplete([this] { Open(); });
}

void ChestPopupController::Open() {
    ChestPopupView& view = *View();
    PlaySound("sfx_chest");
    view._closedChestContainer->SetActive(false);
    view._openedChestContainer->SetActive(true);
    view._glowChestContainer->SetActive(true);
    ShowContents();
    view._claimBtn->Object().SetActive(true);
    view._claimDoubleRewardButton->Object().SetActive(GetFeature<ChestItemFeature>()->CanDouble());
}

void ChestPopupController::ShowContents() {
    constexpr float growTime = 0.4f;
    SceneObject& cards = View()->_packageView->Object();
    View()->_packageView->Show(GetFeature<ChestItemFeature>()->Contents());
    cards.SetLocalScale(0);
    View()->Engine().tweens->Scale(cards, 1, growTime)->SetEase(Ease::OutBack);
}

void ChestPopupController::WatchAndDouble() {
    // What was paid for with an advertisement is the player's, with or without this popup.
    GetFeature<AdsFeature>()->ShowRewardedToDouble(
        "Chest x2 Reward", [chests = GetFeature<ChestItemFeature>(),
                            show = WhileAlive([this] {
                                View()->_claimDoubleRewardButton->Object().SetActive(false);
                                ShowContents();
                            })](const Result& result) {
            if (result.Failed()) return;
            chests->Double();
            show();
        });
}

/// The player is paid first; what flies is for show.
void ChestPopupController::Claim() {
    ChestPopupView& view = *View();
    view._claimBtn->SetInteractable(false);
    view._claimDoubleRewardButton->SetInteractable(false);
    auto* chests = GetFeature<ChestItemFeature>();
    const Items reward = chests->Contents();
    chests->Claim();
    Closed = [chests] { chests->ShowNextChest(); };
    SceneObject& cards = view._packageView->Object();
    view._chips->Collect(reward, cards, cards, WhileAlive([this] { View()->Close(); }));
}

}  // namespace vantrel

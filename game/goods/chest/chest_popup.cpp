#include "game/goods/chest/chest_popup.h"

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/ui/image.h"
#include "framework/platform/feedback.h"
#include "game/goods/chest/chest_item_feature.h"
#include "game/goods/rewards/on_screen.h"

namespace vantrel {

Items ChestPopupController::Reward() const { return GetFeature<ChestItemFeature>()->Contents(); }

std::function<void()> ChestPopupController::Payment() {
    auto* chests = GetFeature<ChestItemFeature>();
    Closed = [chests] { chests->ShowNextChest(); };
    return [chests] { chests->Claim(); };
}

bool ChestPopupController::IsDoubledByPass() const {
    return GetFeature<ChestItemFeature>()->IsDoubledByPass();
}

std::string ChestPopupController::DoublingAd() const {
    return GetFeature<ChestItemFeature>()->CanDouble() ? "Chest x2 Reward" : "";
}

std::function<void()> ChestPopupController::Doubling() const {
    return [chests = GetFeature<ChestItemFeature>()] { chests->Double(); };
}

void ChestPopupController::OnViewLoaded() {
    ChestPopupView& view = *View();
    const ChestSkin skin = GetFeature<ChestItemFeature>()->Skin();
    view._closedChestContainer->Get<Image>()->SetSprite(view.Engine().assets->FindSprite(skin.closed));
    view._openedChestContainer->Get<Image>()->SetSprite(view.Engine().assets->FindSprite(skin.open));
    view._glowChestContainer->Find("rays")->Get<Image>()->SetColor(skin.glow);
    for (const auto& later : {view._openedChestContainer, view._glowChestContainer, view._premiumBoostGo})
        later->SetActive(false);
    for (const auto& later : {view._claimBtn, view._claimDoubleRewardButton})
        later->Object().SetActive(false);
    view._packageView->Show({});
    Arrive();
}

/// Jumps here from the card on which the player has seen it.
void ChestPopupController::Arrive() {
    constexpr float jumpTime = 0.4f, height = 300;
    const auto* cards = FindNewestSeen<RewardCardsView>(
        View()->Object(), [](const RewardCardsView& other) { return other.Shows(ItemType::Chest); });
    if (!cards) return;
    SceneObject& chest = *View()->_closedChestContainer->Parent();
    const Vec3 home = chest.LocalPosition();
    chest.SetWorldPosition(cards->PlaceOf(ItemType::Chest).WorldPosition());
    View()->Engine().tweens->JumpLocal(chest, home, height, jumpTime);
}

void ChestPopupController::OnInTransitionComplete() {
    constexpr float rattleTime = 0.7f, rattle = 0.12f;
    SceneObject& chest = *View()->_closedChestContainer;
    View()->Engine().tweens->PunchScale(chest, {rattle, -rattle}, rattleTime)->OnComplete([this] { Open(); });
}

void ChestPopupController::Open() {
    constexpr float bounceTime = 0.45f;
    ChestPopupView& view = *View();
    PlaySound("sfx_chest");
    view._closedChestContainer->SetActive(false);
    view._openedChestContainer->SetActive(true);
    view._glowChestContainer->SetActive(true);
    view.Engine().tweens->PunchScale(*view._openedChestContainer, {0.1f, -0.16f}, bounceTime, 3);
    view._claimBtn->Object().SetActive(true);
    BaseRewardPopupController::OnViewLoaded();
}

}  // namespace vantrel

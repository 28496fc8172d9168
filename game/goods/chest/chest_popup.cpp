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
    const ChestSkinData skin = GetFeature<ChestItemFeature>()->Skin();
    view._closedChestContainer->Get<Image>()->SetSprite(view.Engine().assets->FindSprite(skin.BigIconClosed));
    view._openedChestContainer->Get<Image>()->SetSprite(view.Engine().assets->FindSprite(skin.BigIconOpened));
    view._glowChestContainer->Find("rays")->Get<Image>()->SetColor(skin.GlowColor);
    for (const auto& later : {view._openedChestContainer, view._glowChestContainer, view._premiumBoostGo})
        later->SetActive(false);
    for (const auto& later : {view._claimBtn, view._claimDoubleRewardButton})
        later->Object().SetActive(false);
    view._packageView->Show({});
    Arrive();
}

/// The chest jumps here from the card on which the player has seen it.
void ChestPopupController::Arrive() {
    const auto* cards = FindNewestSeen<PackageViewV2>(
        View()->Object(), [](const PackageViewV2& other) { return other.Shows(ItemType::Chest); });
    if (!cards) return;
    SceneObject& chest = *View()->_closedChestContainer->Parent();
    const Vec3 home = chest.LocalPosition();
    chest.SetWorldPosition(cards->PlaceOf(ItemType::Chest).WorldPosition());
    View()
        ->Engine()
        .tweens->JumpLocal(chest, home, View()->_jumpHeight, View()->_jumpTime)
        ->SetEase(View()->_jumpEasing);
}

/// Something in the chest wants out: it jolts, more and more, and ducks before it opens.
void ChestPopupController::OnInTransitionComplete() {
    struct Jolt {
        float degrees, seconds;
    };
    constexpr Jolt jolts[] = {{4, 0.22f}, {7, 0.16f}, {10, 0.11f}};
    constexpr float duckTime = 0.12f;
    SceneObject& chest = *View()->_closedChestContainer;
    Tweens& tweens = *View()->Engine().tweens;
    const auto opening = tweens.NewSequence(View());
    for (const auto [degrees, seconds] : jolts) {
        for (const float side : {1.0f, -1.0f})
            opening->Append(tweens.Rotate(chest, side * degrees, seconds / 2));
    }
    opening->Append(tweens.Rotate(chest, 0, duckTime))
        ->Join(tweens.Scale(chest, {1.14f, 0.84f}, duckTime)->SetEase(Ease::OutQuad))
        ->AppendCallback([this] { Open(); });
}

void ChestPopupController::Open() {
    constexpr float bounceTime = 0.45f, flashTime = 0.18f;
    ChestPopupView& view = *View();
    PlaySound("sfx_chest");
    DuckMusic(2.5f);
    view._closedChestContainer->SetActive(false);
    view._openedChestContainer->SetActive(true);
    view._glowChestContainer->SetActive(true);
    view.Engine().tweens->PunchScale(*view._openedChestContainer, {0.16f, -0.24f}, bounceTime, 3);
    view._flash->SetAlpha(0.9f);
    view.Engine().tweens->Fade(*view._flash, 0, flashTime);
    view._claimBtn->Object().SetActive(true);
    BaseRewardPopupController::OnViewLoaded();
}

}  // namespace vantrel

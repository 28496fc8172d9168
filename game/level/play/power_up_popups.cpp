#include "game/level/play/power_up_popups.h"

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/ui/localized_text.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/goods/rewards/reward_text.h"

namespace vantrel {

void UnlockPowerUpView::Show(const PowerUpUnlockData& data) {
    _titleText->SetText(Localized(data.Title));
    _descriptionText->SetText(Localized(data.PopupText));
    _powerUpIcon->SetSprite(Engine().assets->FindSprite(KindOf(data.PowerUpType).icon));
}

void BuyPowerUpController::OnViewLoaded() {
    View()->Show(_powerUpUnlockData);
    View()->_powerupPackage->Show(_powerUpUnlockData.BuyPowerupPackage);
    View()->_powerupPrice->SetText(PriceText(TotalOf(_powerUpUnlockData.BuyPrice._coins)));
    Listen(View()->_okButton, [this] {
        auto* powerUps = GetFeature<PowerUpsFeature>();
        if (!GetService<InventoryService>()->CanWithdraw(_powerUpUnlockData.BuyPrice))
            return powerUps->OfferCoins(_powerUpUnlockData.PowerUpType, View()->_okButton->Object());
        View()->_okButton->SetInteractable(false);
        CollectReward(
            _powerUpUnlockData.BuyPowerupPackage, *View()->_powerupPackage,
            [this, powerUps] { powerUps->BuyPackage(_powerUpUnlockData); },
            WhileAlive([this] { View()->Close(); }));
    });
}

}  // namespace vantrel

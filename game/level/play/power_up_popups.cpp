#include "game/level/play/power_up_popups.h"

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/ui/localized_text.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/rewards/reward_flight_view.h"
#include "game/goods/rewards/reward_text.h"

namespace vantrel {

void UnlockPowerUpPopupView::Show(const PowerUpUnlockData& data) {
    _title->SetText(Localized(data.Title));
    _message->SetText(Localized(data.PopupText));
    _icon->SetSprite(Engine().assets->FindSprite(KindOf(data.PowerUpType).icon));
}

void BuyPowerUpPopupController::OnViewLoaded() {
    View()->Show(_data);
    View()->_powerupPackage->Show(_data.BuyPowerupPackage);
    View()->_powerupPrice->SetText(ShortAmount(TotalOf(_data.BuyPrice._coins)));
    Listen(View()->_buyButton, [this] {
        auto* powerUps = GetFeature<PowerUpsFeature>();
        if (!GetService<InventoryService>()->CanWithdraw(_data.BuyPrice))
            return powerUps->OfferCoins(_data.PowerUpType, View()->_buyButton->Object());
        View()->_buyButton->SetInteractable(false);
        CollectReward(
            _data.BuyPowerupPackage, *View()->_powerupPackage,
            [this, powerUps] { powerUps->BuyPackage(_data); }, WhileAlive([this] { View()->Close(); }));
    });
}

}  // namespace vantrel

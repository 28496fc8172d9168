#include "game/level/play/power_ups_feature.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/core/enum_names.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/power_up_features.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/ground/states/state_ids.h"
#include "game/level/play/ftue_records.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/power_up_popups.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

const PowerUpUnlockData* PowerUpsFeature::GetDataForPowerUp(ItemType kind) const {
    const auto* config = Configs()->GetConfig<PowerUpsConfig>();
    if (!config) return nullptr;
    const auto found = std::ranges::find(config->_powerUpUnlockDatas, kind, &PowerUpUnlockData::PowerUpType);
    return found == config->_powerUpUnlockDatas.end() ? nullptr : &*found;
}

bool PowerUpsFeature::IsPowerUpUnlocked(ItemType kind) const {
    if (GetFeature<GameplayFeature>()->Played().IsTest) return true;
    const auto& unlocked = GetFeature<UserStateFeature>()->Part<FTUERecord>().ftueData.unlockedPowerUps;
    return Contains(unlocked, kind);
}

void PowerUpsFeature::SetPowerUpUnlocked(ItemType kind) {
    if (IsPowerUpUnlocked(kind)) return;
    auto* user = GetFeature<UserStateFeature>();
    user->Part<FTUERecord>().ftueData.unlockedPowerUps.push_back(kind);
    user->SaveUserData();
}

void PowerUpsFeature::ShowUnlockPowerUpPopup(ItemType kind, std::function<void()> onClose) {
    const PowerUpUnlockData* data = GetDataForPowerUp(kind);
    if (!data) return onClose();
    auto popup = GetService<ControllerFactory>()->Create<UnlockPowerUpController>(*data);
    popup->Closed = std::move(onClose);
    // It comes once, and often to a finger that is busy with tiles: only its button closes it.
    GetFeature<GameplayFeature>()->ShowUntilNextPlay(std::move(popup), PopupDisplayMode::Regular,
                                                     {.AllowedStates = {StateId::Gameplay},
                                                      .AllowedClosingByHotkey = false,
                                                      .CloseOnBlockerClick = false});
}

void PowerUpsFeature::ShowBuyPowerUpPopup(ItemType kind) {
    if (const PowerUpUnlockData* data = GetDataForPowerUp(kind))
        GetService<PopupService>()->ShowNew<BuyPowerUpController>(
            PopupDisplayMode::Regular, {.AllowedStates = {StateId::Gameplay}}, *data);
}

bool PowerUpsFeature::BuyPackage(const PowerUpUnlockData& offer) {
    auto* inventory = GetService<InventoryService>();
    if (!inventory->CanWithdraw(offer.BuyPrice)) return false;
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        inventory->Withdraw(offer.BuyPrice);
        inventory->Deposit(offer.BuyPowerupPackage);
    });
    SendPurchaseAnalytics(offer.PowerUpType, offer.BuyPrice, offer.BuyPowerupPackage);
    return true;
}

void PowerUpsFeature::OfferCoins(ItemType kind, SceneObject& button) {
    GetFeature<ShopFeature>()->OfferCoins(button, PowerUpOf(kind).tooDear);
}

void PowerUpsFeature::SendPurchaseAnalytics(ItemType kind, const Items& price, const Items& package) const {
    const std::string type(EnumName(kind));
    const int64_t coins = TotalOf(price._coins);
    TrackEvent(MarketingAnalyticsEvent::pu_purchase,
               {{"powerup_type", type}, {"powerup_price", std::to_string(coins)}});
    const auto* gameplay = GetFeature<GameplayFeature>();
    Value::Map properties{{"powerup_type", type},
                          {"current_level", gameplay->CurrentLevel()},
                          {"sub_level_number", gameplay->SubLevelId()},
                          {"powerup_price", coins}};
    AddFlow(CurrencyFlowType::In, package, properties);
    TrackFlow(BIAnalyticsEvent::pu_purchase, CurrencyFlowType::Out, price, std::move(properties));
}

std::vector<TesterCommand> PowerUpsFeature::Commands() {
    return {
        {"offer_power_ups", "KIND: sells some for coins; 4 undo, 5 shuffle, 6 three out, 10 joker",
         [this](const std::string& kind) { ShowBuyPowerUpPopup(static_cast<ItemType>(NumberIn(kind))); }}};
}

}  // namespace vantrel

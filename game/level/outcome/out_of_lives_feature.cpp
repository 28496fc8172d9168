#include "game/level/outcome/out_of_lives_feature.h"

#include "framework/popups/popup_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/ads/daily_limit.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/items/item_kinds.h"
#include "game/level/outcome/game_over_records.h"
#include "game/level/outcome/out_of_lives_popup.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_records.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void OutOfLivesFeature::Initialize() {
    Listen(GetFeature<GameplayFeature>()->OnOutOfLives, [this] { ShowOutOfLivesPopup({}); });
}

void OutOfLivesFeature::ShowOutOfLivesPopup(std::function<void()> onClose,
                                            const std::vector<LossWarning>& losses) {
    GetService<PopupService>()
        ->ShowNew<OutOfLivesPopupController>(PopupDisplayMode::Regular, losses)
        .Closed = std::move(onClose);
}

int64_t OutOfLivesFeature::GetRefillLivesPrice() const {
    return GetFeature<GameContentFeature>()->SentOrPacked(&LevelSettings::gameplayPricing,
                                                          &GameplayPricingData::livesRefillPrice);
}

bool OutOfLivesFeature::TryRefillLives() {
    const int64_t price = GetRefillLivesPrice();
    if (!GetService<InventoryService>()->CanWithdraw(Some(ItemType::Coins, price))) return false;
    RefillLives(price, false);
    return true;
}

/// Coins go and lives come in one and the same save.
void OutOfLivesFeature::RefillLives(int64_t price, bool isAdWatched) {
    const auto* lives = GetFeature<LifeItemFeature>();
    const Items refill = Some(ItemType::Lives, lives->MaxLives() - lives->GetAmount());
    Value::Map properties{{"watch_ad", isAdWatched}, {"refill_price", GetRefillLivesPrice()}};
    AddFlow(CurrencyFlowType::Out, Some(ItemType::Coins, price), properties);
    TrackFlow(BIAnalyticsEvent::refill_lives, CurrencyFlowType::In, refill, std::move(properties));
    GetService<InventoryService>()->Deposit(refill + Some(ItemType::Coins, -price));
}

bool OutOfLivesFeature::IsAdAvailable() const {
    const auto* pricing = GetFeature<GameContentFeature>()->Settings(&LevelSettings::gameplayPricing);
    auto& record = GetFeature<UserStateFeature>()->Part<GameOverRecord>();
    return GetFeature<AdsFeature>()->Offers().gameplayPricing.refillLives &&
           IsLeftToday(record.lastRefillLivesTime, record.refillLivesUsed,
                       pricing ? pricing->adSettings.maxLivesRefillPerDay : 0);
}

void OutOfLivesFeature::TryRefillLivesOnWatchAd() {
    GetFeature<AdsFeature>()->ShowAd("Out of lives popup", [this](const Result& result) {
        if (result.Failed()) return;
        ++GetFeature<UserStateFeature>()->Part<GameOverRecord>().refillLivesUsed;
        RefillLives(0, true);
    });
}

}  // namespace vantrel

#include "game/level/outcome/game_over_feature.h"

#include "framework/popups/popup_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/inventory/held_price_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/ground/items/item_kinds.h"
#include "game/level/outcome/game_over_popup.h"
#include "game/level/outcome/give_up_feature.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/level/progress/level_records.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void GameOverFeature::Initialize() {
    Listen(GetFeature<GameplayFeature>()->OnPlayStopped, [this] { ShowGameOver(); });
}

void GameOverFeature::ShowGameOver(LifeForTry shown) {
    // Neither the back key nor a tap beside it closes it: one of its buttons must be chosen.
    auto* giveUp = GetFeature<GiveUpFeature>();
    const LifeForTry life = giveUp->LifeForRestart(shown);
    auto& panel = GetService<PopupService>()->ShowNew<GameOverController>(
        PopupDisplayMode::Regular, {.AllowedClosingByHotkey = false, .CloseOnBlockerClick = false});
    panel.IsNextTryFree = life == LifeForTry::None;
    // If the player decides not to give up, the same choice is shown again.
    const auto showAgain = [this, life] { ShowGameOver(life); };
    panel.OnGiveUp = [=] { giveUp->AskToGiveUp(life, showAgain); };
    panel.OnLeave = [=] { giveUp->AskToLeave(showAgain); };
}

Items GameOverFeature::ContinuePrice() const {
    const auto* gameplay = GetFeature<GameplayFeature>();
    if (!gameplay->BombExploded())
        return Some(ItemType::Coins, GetFeature<LevelFeature>()->GetLevelContinuePrice());
    const auto* undo = gameplay->Controller()->ButtonOf(ItemType::UndoPowerUp);
    return undo ? undo->Price() : Items();
}

bool GameOverFeature::TryPlayOnPrice() {
    auto* gameplay = GetFeature<GameplayFeature>();
    const Items price = ContinuePrice();
    if (!GetService<InventoryService>()->CanWithdraw(price)) return false;
    auto* held = GetFeature<HeldPriceFeature>();
    if (gameplay->BombExploded()) {
        GetFeature<UserStateFeature>()->SaveTogether([&] {
            gameplay->Controller()->ButtonOf(ItemType::UndoPowerUp)->Withdraw();
            held->Hold(price);
        });
        gameplay->UsedPowerups = true;
        TrackFlow(BIAnalyticsEvent::egs_bomb_continue, CurrencyFlowType::Out, price);
        gameplay->Controller()->ActivateTickingBombUndo();
        return true;
    }
    held->Pay(price);
    TrackFlow(BIAnalyticsEvent::paid_continue, CurrencyFlowType::Out, price,
              {{"watch_ad", false}, {"play_price", TotalOf(price._coins)}});
    gameplay->ContinuePlayOnPrice();
    return true;
}

bool GameOverFeature::IsWatchAdAvailable() const {
    const auto* gameplay = GetFeature<GameplayFeature>();
    if (gameplay->BombExploded()) return true;
    if (!GetFeature<AdsFeature>()->Offers().gameplayPricing.continueLevel) return false;
    const auto* pricing = GetFeature<GameContentFeature>()->Settings(&LevelSettings::gameplayPricing);
    const int limit = pricing ? pricing->adSettings.levelContinuesLimit : 0;
    return limit == 0 || gameplay->LevelContinueUsed() < limit;
}

void GameOverFeature::TryPlayOnWatchAd(std::function<void()> onPlayOn) {
    auto* gameplay = GetFeature<GameplayFeature>();
    const int number = gameplay->Play().Number();
    GetFeature<AdsFeature>()->ShowAd("Game Over popup", [=, this](const Result& result) {
        if (result.Failed() || !gameplay->Play().IsStopped(number)) return;
        if (!gameplay->BombExploded()) {
            TrackEvent(BIAnalyticsEvent::paid_continue,
                       {{"watch_ad", true}, {"play_price", TotalOf(ContinuePrice()._coins)}});
        }
        gameplay->ContinuePlayOnWatchAd();
        onPlayOn();
    });
}

void GameOverFeature::GoHomeScreen(bool isSummarySkipped) {
    TrackEvent(MarketingAnalyticsEvent::egs_home);
    TrackEvent(BIAnalyticsEvent::egs_home, {{"egsSkipped", Value(isSummarySkipped)}});
    GetFeature<GameplayFeature>()->Leave();
}

}  // namespace vantrel

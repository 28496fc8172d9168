#include "game/outcome/game_over_feature.h"

#include "engine/text/number_format.h"
#include "framework/controllers/controller_factory.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "game/ads/ads_feature.h"
#include "game/ads/daily_limit.h"
#include "game/builder/level_builder_feature.h"
#include "game/content/game_content_feature.h"
#include "game/inventory/inventory_service.h"
#include "game/inventory/life_item_feature.h"
#include "game/play/gameplay_feature.h"
#include "game/progress/level_feature.h"
#include "game/shop/shop_feature.h"
#include "game/states/state_ids.h"
#include "game/user/user_state_feature.h"

namespace vantrel {

namespace {

Items Coins(int64_t amount) {
    Items coins;
    coins._coins = {{amount}};
    return coins;
}

/// Neither the back key nor a tap beside it closes it: one of its buttons must be chosen.
std::shared_ptr<PopupOptions> MustChoose() {
    auto options = std::make_shared<PopupOptions>();
    options->AllowedClosingByHotkey = options->CloseOnBlockerClick = false;
    return options;
}

}  // namespace

void GameOverFeature::Initialize() {
    auto* gameplay = GetFeature<GameplayFeature>();
    _subscriptions.push_back(gameplay->OnLevelLost.Add([this] { ShowGameOver(); }));
    _subscriptions.push_back(gameplay->OnOutOfLives.Add([this] { ShowOutOfLivesPopup({}); }));
}

void GameOverFeature::ShowGameOver() {
    GetService<PopupService>()->Show(GetService<ControllerFactory>()->Create<GameOverController>(),
                                     PopupDisplayMode::Regular, {}, MustChoose());
}

int64_t GameOverFeature::ContinuePrice() const { return GetFeature<LevelFeature>()->GetLevelContinuePrice(); }

bool GameOverFeature::TryPlayOnPrice() {
    auto* inventory = GetService<InventoryService>();
    const Items price = Coins(ContinuePrice());
    if (!inventory->CanWithdraw(price)) return false;
    inventory->Withdraw(price);
    GetFeature<GameplayFeature>()->ContinuePlay();
    return true;
}

bool GameOverFeature::IsWatchAdAvailable() const {
    const auto& pricing = GetFeature<GameContentFeature>()->Content().gameplayPricing.data;
    const int limit = pricing ? pricing->adSettings.levelContinuesLimit : 0;
    return GetFeature<AdsFeature>()->Offers().gameplayPricing.continueLevel &&
           (limit == 0 || GetFeature<GameplayFeature>()->WatchedContinues() < limit);
}

void GameOverFeature::TryPlayOnWatchAd(std::function<void()> onPlayOn) {
    GetFeature<AdsFeature>()->ShowRewarded("Game Over popup", [this, onPlayOn](const Result& result) {
        if (result.Failed()) return;
        GetFeature<GameplayFeature>()->ContinuePlayOnWatchAd();
        onPlayOn();
    });
}

void GameOverFeature::GiveUp() {
    auto* gameplay = GetFeature<GameplayFeature>();
    const auto* lives = GetFeature<LifeItemFeature>();
    if (lives->GetAmount() > 0 || lives->IsInfiniteLives()) return gameplay->PlayCurrentLevel();
    ShowOutOfLivesPopup(
        [gameplay, lives] { lives->GetAmount() > 0 ? gameplay->PlayCurrentLevel() : gameplay->Leave(); });
}

int64_t GameOverFeature::RefillPrice() const {
    constexpr int64_t usual = 900;
    const auto& pricing = GetFeature<GameContentFeature>()->Content().gameplayPricing.data;
    return pricing ? pricing->livesRefillPrice : usual;
}

/// Coins go and lives come in one and the same save.
bool GameOverFeature::TryRefillLives() {
    if (!GetService<InventoryService>()->CanWithdraw(Coins(RefillPrice()))) return false;
    RefillLives(Coins(-RefillPrice()));
    return true;
}

void GameOverFeature::RefillLives(Items exchange) {
    const auto* lives = GetFeature<LifeItemFeature>();
    exchange._lives = {{lives->MaxLives() - lives->GetAmount()}};
    GetService<InventoryService>()->Deposit(exchange);
}

bool GameOverFeature::IsRefillAdAvailable() const {
    const auto& pricing = GetFeature<GameContentFeature>()->Content().gameplayPricing.data;
    auto& user = *GetFeature<UserStateFeature>()->UserStateData();
    return GetFeature<AdsFeature>()->Offers().gameplayPricing.refillLives &&
           IsLeftToday(user.lastRefillLivesTime, user.refillLivesUsed,
                       pricing ? pricing->adSettings.maxLivesRefillPerDay : 0);
}

void GameOverFeature::TryRefillLivesOnWatchAd() {
    GetFeature<AdsFeature>()->ShowRewarded("Out of lives popup", [this](const Result& result) {
        if (result.Failed()) return;
        ++GetFeature<UserStateFeature>()->UserStateData()->refillLivesUsed;
        RefillLives({});
    });
}

void GameOverFeature::ShowOutOfLivesPopup(std::function<void()> onClose) {
    auto popup = GetService<ControllerFactory>()->Create<OutOfLivesPopupController>();
    popup->Closed = std::move(onClose);
    GetService<PopupService>()->Show(std::move(popup));
}

void GameOverFeature::ShowLeavePopup() {
    auto* builder = GetFeature<LevelBuilderFeature>();
    if (builder->IsTestMode()) return builder->ShowLeavePopup();
    GetService<PopupService>()->ShowNew<LeaveGameplayPopupController>(
        PopupDisplayMode::Regular, "LeaveGameplayPopup",
        [gameplay = GetFeature<GameplayFeature>()] { gameplay->Leave(); });
}

void GameOverFeature::ShowRestartPopup() {
    GetService<PopupService>()->ShowNew<LeaveGameplayPopupController>(
        PopupDisplayMode::Regular, "RestartGameplayPopup", [this] { GiveUp(); });
}

void GameOverController::OnViewLoaded() {
    auto* feature = GetFeature<GameOverFeature>();
    View()->_playOnAmountLabel->SetText(WithThousands(feature->ContinuePrice()));
    _subscriptions.push_back(View()->_playOnButton->AddListener([this, feature] {
        if (feature->TryPlayOnPrice()) return View()->Close();
        GetFeature<ShopFeature>()->OfferCoins(View()->_playOnButton->Object());
    }));
    View()->_playWatchAdButton->Object().SetActive(feature->IsWatchAdAvailable());
    _subscriptions.push_back(View()->_playWatchAdButton->AddListener(
        [this, feature] { feature->TryPlayOnWatchAd(WhileAlive([this] { View()->Close(); })); }));
    _subscriptions.push_back(View()->_giveUpButton->AddListener([this, feature] {
        Closed = [feature] { feature->GiveUp(); };
        View()->Close();
    }));
}

void OutOfLivesPopupController::OnViewLoaded() {
    auto* feature = GetFeature<GameOverFeature>();
    auto* lives = GetFeature<LifeItemFeature>();
    View()->_refillPriceLabel->SetText(WithThousands(feature->RefillPrice()));
    View()->_nextLifeTimer->SetTime(lives->RemainingTime());
    _subscriptions.push_back(lives->OnItemUpdate.Add([this](ItemFeature& item) {
        if (item.GetAmount() > 0 && View()) View()->Close();
    }));
    _subscriptions.push_back(View()->_refillButton->AddListener([this, feature] {
        if (feature->TryRefillLives()) return;  // the lives themselves close it
        GetFeature<ShopFeature>()->OfferCoins(View()->_refillButton->Object());
    }));
    View()->_refillWatchAdButton->Object().SetActive(feature->IsRefillAdAvailable());
    _subscriptions.push_back(
        View()->_refillWatchAdButton->AddListener([feature] { feature->TryRefillLivesOnWatchAd(); }));
    _subscriptions.push_back(View()->_homeButton->AddListener([this] { View()->Close(); }));
}

void LeaveGameplayPopupController::OnViewLoaded() {
    const bool isFree =
        GetFeature<LifeItemFeature>()->IsInfiniteLives() || GetFeature<GameplayFeature>()->SideLevels();
    View()->_heartIcon->SetActive(!isFree);
    View()->_infiniteHeartIcon->SetActive(isFree);
    _subscriptions.push_back(View()->_closeBtn->AddListener([this] { View()->Close(); }));
    _subscriptions.push_back(View()->_confirmButton->AddListener([this] {
        Closed = _onConfirm;
        View()->Close();
    }));
}

}  // namespace vantrel

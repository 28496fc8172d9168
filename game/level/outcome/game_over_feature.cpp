#include "game/level/outcome/game_over_feature.h"

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/controllers/controller_factory.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/ads/daily_limit.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/rewards/reward_flight_view.h"
#include "game/goods/rewards/reward_text.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/states/state_ids.h"
#include "game/level/builder/level_builder_feature.h"
#include "game/level/outcome/game_over_records.h"
#include "game/level/play/game_mode.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/level/progress/level_records.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

Items Coins(int64_t amount) {
    Items coins;
    coins._coins = {{amount}};
    return coins;
}

}  // namespace

void GameOverFeature::Initialize() {
    auto* gameplay = GetFeature<GameplayFeature>();
    Listen(gameplay->OnLevelLost, [this] { ShowGameOver(); });
    Listen(gameplay->OnOutOfLives, [this] { ShowOutOfLivesPopup({}); });
}

void GameOverFeature::ShowGameOver() {
    // Neither the back key nor a tap beside it closes it: one of its buttons must be chosen.
    auto options = std::make_shared<PopupOptions>();
    options->AllowedClosingByHotkey = options->CloseOnBlockerClick = false;
    options->IsBlockerTransparent = true;  // its own shade gives way to a look at the board
    GetService<PopupService>()->Show(GetService<ControllerFactory>()->Create<GameOverController>(),
                                     PopupDisplayMode::Regular, {}, options);
}

int64_t GameOverFeature::ContinuePrice() const { return GetFeature<LevelFeature>()->GetLevelContinuePrice(); }

bool GameOverFeature::TryPlayOnPrice() {
    auto* inventory = GetService<InventoryService>();
    const Items price = Coins(ContinuePrice());
    if (!inventory->CanWithdraw(price)) return false;
    inventory->Withdraw(price);
    if (auto* analytics = Services()->Find<IBIAnalyticsService>()) {
        analytics->EmitFlow(BIAnalyticsEvent::paid_continue, CurrencyFlowType::Out, price,
                            {{"watch_ad", false}, {"play_price", ContinuePrice()}});
    }
    GetFeature<GameplayFeature>()->ContinuePlay();
    return true;
}

bool GameOverFeature::TryUndoBomb() {
    auto* screen = GetFeature<GameplayFeature>()->Controller();
    auto* undo = screen ? screen->ButtonOf(ItemType::UndoPowerUp) : nullptr;
    if (!undo || !GetService<InventoryService>()->CanWithdraw(undo->Price())) return false;
    const Items price = undo->Price();
    undo->Withdraw();
    if (auto* analytics = Services()->Find<IBIAnalyticsService>())
        analytics->EmitFlow(BIAnalyticsEvent::egs_bomb_continue, CurrencyFlowType::Out, price);
    screen->UndoBomb();
    return true;
}

bool GameOverFeature::IsWatchAdAvailable() const {
    // A bomb can always be put out.
    if (GetFeature<GameplayFeature>()->BombExploded)
        return GetFeature<AdsFeature>()->Offers().gameplayPricing.continueLevel;
    const auto& pricing = GetFeature<GameContentFeature>()->Content(&LevelSettings::gameplayPricing).data;
    const int limit = pricing ? pricing->adSettings.levelContinuesLimit : 0;
    return GetFeature<AdsFeature>()->Offers().gameplayPricing.continueLevel &&
           (limit == 0 || GetFeature<GameplayFeature>()->WatchedContinues() < limit);
}

void GameOverFeature::TryPlayOnWatchAd(std::function<void()> onPlayOn) {
    GetFeature<AdsFeature>()->ShowRewarded("Game Over popup", [this, onPlayOn](const Result& result) {
        if (result.Failed()) return;
        if (auto* analytics = Services()->Find<IBIAnalyticsService>()) {
            analytics->Emit(BIAnalyticsEvent::paid_continue, EventCategory::completed,
                            {{"watch_ad", true}, {"play_price", ContinuePrice()}});
        }
        GetFeature<GameplayFeature>()->ContinuePlayOnWatchAd();
        onPlayOn();
    });
}

bool GameOverFeature::HasLives() const {
    const auto* lives = GetFeature<LifeItemFeature>();
    return lives->GetAmount() > 0 || lives->IsInfiniteLives();
}

void GameOverFeature::GiveUp(std::function<void()> onStay) {
    if (HasLives()) return Restart();
    ShowOutOfLivesPopup([this, onStay] {
        if (HasLives()) return Restart();
        if (onStay) onStay();
    });
}

void GameOverFeature::Restart() {
    if (auto* analytics = Services()->Find<IBIAnalyticsService>())
        analytics->Emit(BIAnalyticsEvent::restart_level, EventCategory::completed);
    GetFeature<GameplayFeature>()->PlayCurrentLevel();
}

std::vector<LossWarning> GameOverFeature::WarningsOfLoss() const {
    const GameRules& rules = GetFeature<GameplayFeature>()->Played();
    if (rules.Leaving == LeavingCost::Nothing)
        return {{"icon_crown", Localized("The board waits for you as it is.")}};
    if (rules.Leaving == LeavingCost::Try) return {{"icon_star", Localized("This try ends here.")}};
    std::vector<LossWarning> warnings;
    if (!GetFeature<LifeItemFeature>()->IsInfiniteLives())
        warnings.push_back({"icon_heart", Localized("This costs a life.")});
    if (!rules.HasEvents) return warnings;
    for (const IProgressAtStake* feature : Features()->All<IProgressAtStake>()) {
        if (auto warning = feature->WarnOfLoss()) warnings.push_back(std::move(*warning));
    }
    return warnings;
}

void GameOverFeature::WarnBefore(const char* popup, std::function<void()> onConfirm,
                                 std::function<void()> onStay) {
    std::vector<LossWarning> warnings = WarningsOfLoss();
    if (warnings.empty()) warnings.push_back({"icon_infinity", Localized("Lives cost nothing now.")});
    GetService<PopupService>()
        ->ShowNew<LeaveGameplayPopupController>(PopupDisplayMode::Regular, popup, std::move(warnings),
                                                std::move(onConfirm))
        .Closed = std::move(onStay);
}

void GameOverFeature::AskToGiveUp() {
    const auto goBack = [this] { ShowGameOver(); };
    const auto giveUp = [this, goBack] { GiveUp(goBack); };
    // Without a life there is nothing to warn of: first the player needs one.
    if (!HasLives() || WarningsOfLoss().empty()) return giveUp();
    WarnBefore("GiveUpPopup", giveUp, goBack);
}

void GameOverFeature::AskToLeave() {
    WarnBefore(
        "LeaveGameplayPopup", [gameplay = GetFeature<GameplayFeature>()] { gameplay->Leave(); },
        [this] { ShowGameOver(); });
}

int64_t GameOverFeature::RefillPrice() const {
    return GetFeature<GameContentFeature>()->SentOrPacked(&LevelSettings::gameplayPricing).livesRefillPrice;
}

/// Coins go and lives come in one and the same save.
bool GameOverFeature::TryRefillLives() {
    if (!GetService<InventoryService>()->CanWithdraw(Coins(RefillPrice()))) return false;
    RefillLives(RefillPrice());
    return true;
}

void GameOverFeature::RefillLives(int64_t price) {
    const auto* lives = GetFeature<LifeItemFeature>();
    Items refill;
    refill._lives = {{lives->MaxLives() - lives->GetAmount()}};
    if (auto* analytics = Services()->Find<IBIAnalyticsService>()) {
        Value::Map properties{{"watch_ad", price == 0}, {"refill_price", RefillPrice()}};
        analytics->AddCurrencyProperties(CurrencyFlowType::Out, Coins(price), properties);
        analytics->EmitFlow(BIAnalyticsEvent::refill_lives, CurrencyFlowType::In, refill,
                            std::move(properties));
    }
    GetService<InventoryService>()->Deposit(refill + Coins(-price));
}

bool GameOverFeature::IsRefillAdAvailable() const {
    const auto& pricing = GetFeature<GameContentFeature>()->Content(&LevelSettings::gameplayPricing).data;
    auto& user = *GetFeature<UserStateFeature>()->UserStateData();
    return GetFeature<AdsFeature>()->Offers().gameplayPricing.refillLives &&
           IsLeftToday(user.Part<GameOverRecord>().lastRefillLivesTime,
                       user.Part<GameOverRecord>().refillLivesUsed,
                       pricing ? pricing->adSettings.maxLivesRefillPerDay : 0);
}

void GameOverFeature::TryRefillLivesOnWatchAd() {
    GetFeature<AdsFeature>()->ShowRewarded("Out of lives popup", [this](const Result& result) {
        if (result.Failed()) return;
        ++GetFeature<UserStateFeature>()->Part<GameOverRecord>().refillLivesUsed;
        RefillLives(0);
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
    auto* gameplay = GetFeature<GameplayFeature>();
    if (gameplay->Play().IsOver()) return;
    WarnBefore("LeaveGameplayPopup",
               UnlessOver([gameplay] { gameplay->Mode().OnLeaving([gameplay] { gameplay->Leave(); }); }), {});
}

void GameOverFeature::ShowRestartPopup() {
    const auto* gameplay = GetFeature<GameplayFeature>();
    if (gameplay->Play().IsOver()) return;
    const bool isFree =
        gameplay->CurrentGameType() == GameType::ZenZone && GetFeature<LifeItemFeature>()->IsInfiniteLives();
    if (isFree) return GiveUp({});
    WarnBefore("RestartGameplayPopup", UnlessOver([this] { GiveUp({}); }), {});
}

std::function<void()> GameOverFeature::UnlessOver(std::function<void()> onConfirm) const {
    const LevelPlay& play = GetFeature<GameplayFeature>()->Play();
    return [&play, number = play.Number(), onConfirm] {
        if (play.Number() == number && !play.IsOver()) onConfirm();
    };
}

void GameOverController::OnViewLoaded() {
    auto* feature = GetFeature<GameOverFeature>();
    const bool isBomb = GetFeature<GameplayFeature>()->BombExploded;
    View()->_brokenHeart->SetActive(!isBomb);
    View()->_bomb->SetActive(isBomb);
    View()->_playOnButton->Object().SetActive(!isBomb);
    View()->_undoButton->Object().SetActive(isBomb);
    if (isBomb) ShowBomb();
    View()->_playOnAmountLabel->SetText(ShortAmount(feature->ContinuePrice()));
    Listen(View()->_playOnButton, [this, feature] {
        if (feature->TryPlayOnPrice()) return View()->Close();
        GetFeature<ShopFeature>()->OfferCoins(View()->_playOnButton->Object(), OutOfCoinsReason::Continue);
    });
    View()->_playWatchAdButton->Object().SetActive(feature->IsWatchAdAvailable());
    Listen(View()->_playWatchAdButton,
           [this, feature] { feature->TryPlayOnWatchAd(WhileAlive([this] { View()->Close(); })); });
    Listen(View()->_giveUpButton, [this, feature] {
        Closed = [feature] { feature->AskToGiveUp(); };
        View()->Close();
    });
    Listen(View()->_closeButton, [this, feature] { Closed = [feature] { feature->AskToLeave(); }; });
}

void GameOverController::ShowBomb() {
    View()->_title->Translate("A bomb went off");
    View()->_question->Translate("Take the last move back and go on?");
    auto* screen = GetFeature<GameplayFeature>()->Controller();
    const auto* undo = screen ? screen->ButtonOf(ItemType::UndoPowerUp) : nullptr;
    const int64_t coins = undo ? TotalOf(undo->Price()._coins) : 0;
    View()->_undoPrice->SetActive(coins > 0);
    View()->_undoPriceLabel->SetText(ShortAmount(coins));
    Listen(View()->_undoButton, [this] {
        if (GetFeature<GameOverFeature>()->TryUndoBomb()) return View()->Close();
        GetFeature<ShopFeature>()->OfferCoins(View()->_undoButton->Object(), OutOfCoinsReason::Undo);
    });
}

void OutOfLivesPopupController::OnViewLoaded() {
    auto* feature = GetFeature<GameOverFeature>();
    auto* lives = GetFeature<LifeItemFeature>();
    View()->_refillPriceLabel->SetText(ShortAmount(feature->RefillPrice()));
    View()->_nextLifeTimer->SetTime(lives->RemainingTime());
    Listen(lives->OnItemUpdate, [this](ItemFeature& item) {
        if (item.GetAmount() <= 0 || !View() || std::exchange(_isLeaving, true)) return;
        CollectReward(Some(ItemType::Lives, item.GetAmount()), *View()->_heart, {},
                      WhileAlive([this] { View()->Close(); }));
    });
    Listen(View()->_refillButton, [this, feature] {
        if (feature->TryRefillLives()) return;  // the lives themselves close it
        GetFeature<ShopFeature>()->OfferCoins(View()->_refillButton->Object(), OutOfCoinsReason::RefillLives);
    });
    View()->_refillWatchAdButton->Object().SetActive(feature->IsRefillAdAvailable());
    Listen(View()->_refillWatchAdButton, [feature] { feature->TryRefillLivesOnWatchAd(); });
}

void LeaveGameplayPopupController::OnViewLoaded() {
    ShowNextWarning();
    Listen(View()->_confirmButton, [this] {
        if (_shown < _warnings.size()) return ShowNextWarning();
        Closed = _onConfirm;
        View()->Close();
    });
}

void LeaveGameplayPopupController::ShowNextWarning() {
    const LossWarning& warning = _warnings[_shown++];
    const Engine& engine = View()->Engine();
    View()->_icon->SetSprite(engine.assets->FindSprite(warning.sprite));
    View()->_text->SetText(warning.text);
    if (_shown > 1) engine.tweens->PunchScale(View()->_icon->Object(), {0.2f, 0.2f}, 0.3f, 2);
}

}  // namespace vantrel

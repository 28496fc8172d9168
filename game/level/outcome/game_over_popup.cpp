#include "game/level/outcome/game_over_popup.h"

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "game/goods/rewards/reward_text.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/items/item_kinds.h"
#include "game/level/outcome/game_over_feature.h"
#include "game/level/outcome/give_up_feature.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/power_up_button_controller.h"

namespace vantrel {

namespace {

/// A lost game in the zen zone can't be continued, except after a bomb, which can be undone.
bool IsLostInZenZone(const GameplayFeature& gameplay) {
    return gameplay.CurrentGameType() == GameType::ZenZone && !gameplay.BombExploded();
}

}  // namespace

BaseController* ContinueOfferView::CreateController(BaseController& parent) {
    return &parent.CreateOver<ContinueOfferController>(*this);
}

void ContinueOfferController::OnViewLoaded() {
    if (IsLostInZenZone(*GetFeature<GameplayFeature>())) return OfferNewBeginning();
    auto* feature = GetFeature<GameOverFeature>();
    const bool isBomb = GetFeature<GameplayFeature>()->BombExploded();
    View()->_playOnText->Translate(isBomb ? "Defuse it" : "Play on");
    FollowPrice();
    Listen(View()->_playOnButton, [this, feature, isBomb] {
        _priceUpdates.End();  // what is paid now can be read until the popup has gone
        if (feature->TryPlayOnPrice()) return OnPlayOn.Raise();
        FollowPrice();
        GetFeature<ShopFeature>()->OfferCoins(View()->_playOnButton->Object(),
                                              isBomb ? OutOfCoinsReason::Undo : OutOfCoinsReason::Continue);
    });
    View()->_playWatchAdButton->Object().SetActive(View()->_hasAd && feature->IsWatchAdAvailable());
    Listen(View()->_playWatchAdButton,
           [this, feature] { feature->TryPlayOnWatchAd(WhileAlive([this] { OnPlayOn.Raise(); })); });
}

void ContinueOfferController::OfferNewBeginning() {
    View()->_playOnButton->Object().SetActive(false);
    View()->_playWatchAdText->Translate("Free try");
    View()->_playWatchAdButton->Object().SetActive(View()->_hasAd &&
                                                   GetFeature<GameplayFeature>()->HasTakenLife());
    Listen(View()->_playWatchAdButton, [this] {
        GetFeature<GiveUpFeature>()->OnZenZoneRestartWatchAdClick(WhileAlive([this] { OnPlayOn.Raise(); }));
    });
}

/// The shop may bring something to undo a bomb with, or time in which that costs nothing.
void ContinueOfferController::FollowPrice() {
    ShowPrice();
    const auto* gameplay = GetFeature<GameplayFeature>();
    auto* undo = gameplay->BombExploded() ? gameplay->Controller()->ButtonOf(ItemType::UndoPowerUp) : nullptr;
    if (undo) _priceUpdates = undo->OnPriceUpdated.Add([this] { ShowPrice(); });
}

void ContinueOfferController::ShowPrice() {
    const Items price = GetFeature<GameOverFeature>()->ContinuePrice();
    const bool isInCoins = TotalOf(price._coins) > 0;
    const ItemKind& kind = KindOf(isInCoins ? ItemType::Coins : ItemType::UndoPowerUp);
    View()->_priceIcon->SetSprite(View()->Engine().assets->FindSprite(kind.icon));
    View()->_playOnAmountLabel->SetText(price.Any() ? PriceText(kind.AmountIn(price)) : Localized("Free"));
}

void GameOverController::OnViewLoaded() {
    const bool isBomb = GetFeature<GameplayFeature>()->BombExploded();
    View()->_brokenHeart->SetActive(!isBomb);
    View()->_tileExplodedGraphic->SetActive(isBomb);
    if (isBomb) {
        View()->_title->Translate("A bomb went off");
        View()->_question->Translate("Defuse the bomb and go on?");
    }
    const bool isZenZone = IsLostInZenZone(*GetFeature<GameplayFeature>());
    View()->_zenZoneHomeButton->Object().SetActive(isZenZone);
    View()->_closeButton->Object().SetActive(!isZenZone);
    if (isZenZone) View()->_question->Translate("The rack is full. Breathe in, and begin anew.");
    for (const auto& icon : {View()->_reastartInfiniteLivesIcon, View()->_zenZoneHomeInfiniteLivesIcon})
        icon->SetActive(IsNextTryFree);
    Listen(Container().GetChild<ContinueOfferController>()->OnPlayOn, [this] { View()->Close(); });
    Listen(View()->_giveUpButton, [this] {
        Closed = OnGiveUp;
        View()->Close();
    });
    Listen(View()->_zenZoneHomeButton, [this] {
        Closed = OnLeave;
        View()->Close();
    });
    Listen(View()->_closeButton, [this] { Closed = OnLeave; });
}

}  // namespace vantrel

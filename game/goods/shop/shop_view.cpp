/*
 * Fills the shop with cards for the packs the player may buy now and keeps its strip of bundles
 * moving until someone touches it. BaseShopController checks each configured pack against the
 * products, the player's level and what is for sale, and makes a ShopPackController for each one
 * not yet shown, which redraws its own card when a claim, the store or the language changes. The
 * strip's pages and bullets are matched by sibling order, and the life refill is put in front of
 * both when lives run low. Idle motion passes from PassBy to WaitForNextPage, and StopIdle ends
 * either.
 */
#include "game/goods/shop/shop_view.h"

#include "engine/animation/tweens.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/views/view_files.h"
#include "framework/flow/mono_service.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/states/fsm.h"
#include "framework/store/iap_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/shop/gift_packs.h"
#include "game/ground/states/state_ids.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void ShopPackController::OnViewLoaded() {
    ShopPackView& view = *View();
    view._productTitle->Translate(_product.title);
    view._popularRibbon->SetActive(_shopPack.ribbon == ShopPackRibbon::Popular);
    view._bestValueRibbon->SetActive(_shopPack.ribbon == ShopPackRibbon::BestValue);
    Listen(view._purchaseBtn, [this] { Buy(); });
    // The claim event goes to all cards, so each one picks out its own product.
    Listen(GetFeature<ShopFeature>()->OnPurchaseClaimed, [this](const std::string& productId) {
        if (productId == _product.id) ShowContent();
    });
    Listen(GetService<IAPService>()->OnPurchasingInitialized, [this](const Result&) { ShowContent(); });
    Listen(GetService<LocalizationService>()->OnChangedLanguage, [this] { ShowContent(); });
    ShowContent();
}

void ShopPackController::EnableUIParticles(bool isOn) {
    if (View()->_uiParticles) View()->_uiParticles->SetActive(isOn);
}

void ShopPackController::ShowContent() {
    const auto* shop = GetFeature<ShopFeature>();
    ShopPackView& view = *View();
    const bool isFirstTime = shop->IsFirstTimePurchase(_product), isOwned = shop->IsOwned(_product);
    if (view._packageView) view._packageView->Show(shop->ItemsOf(_product));
    // A first purchase may have a text of its own, so IsFirstTimePurchase must be true only where
    // firstPurchase is set. An empty text gives way to the coin total as plain digits.
    if (view._productValueText) {
        const std::string& text = isFirstTime ? _product.firstPurchase->valueText : _product.valueText;
        view._productValueText->SetText(text.empty() ? std::to_string(TotalOf(shop->ItemsOf(_product)._coins))
                                                     : text);
    }
    if (view._firstTimeBonus) {
        // _isFirstTimePurchase remembers what the last draw showed, so the bonus fades just once,
        // when it is used up. Draws with first time true, true, false, false give full, full, a
        // fade, then hidden. A card loaded after the first purchase starts hidden, without a fade.
        constexpr float fadeTime = 1;
        if (isFirstTime)
            view._firstTimeBonus->SetAlpha(1);
        else if (std::exchange(_isFirstTimePurchase, false))
            view.Engine().tweens->Fade(*view._firstTimeBonus, 0, fadeTime);
        else
            view._firstTimeBonus->SetAlpha(0);
        _isFirstTimePurchase = isFirstTime;
    }
    (_product.IsCoinsPrice() ? view._coinPrice : view._storePrice)->SetText(shop->PriceOf(_product));
    view._ownedSign->SetActive(isOwned);
    view._storePrice->Object().SetActive(!_product.IsCoinsPrice() && !isOwned);
    view._coinPriceGroup->SetActive(_product.IsCoinsPrice() && !isOwned);
    view._purchaseBtn->SetInteractable(!isOwned);
}

void ShopPackController::Buy() {
    auto* shop = GetFeature<ShopFeature>();
    // An offer popup goes before both ways of paying, so a pack that has one is not bought from
    // this button, even if its price is in coins.
    if (!_shopPack.popupPrefab.empty()) return shop->ShowOffer(_product.id, _shopPack.popupPrefab);
    if (!_product.IsCoinsPrice()) return shop->Purchase(_product.id);
    if (!shop->Buy(_product))
        GetService<TooltipService>()->ShowTooltip(Localized("Not enough coins!"), *View()->_coinPriceGroup);
}

BaseController* BaseShopView::CreateController(BaseController& parent) {
    return &parent.CreateOver<BaseShopController>(*this);
}

void BaseShopController::OnViewLoaded() {
    BaseShopView& view = *View();
    FollowPages();
    AddBullet(view._lifeRefillBullet.Get());
    // Or its page would turn away behind the film, and the hearts come from nowhere.
    Listen(view._lifeRefillPack->Get<LivesPackView>()->_watchAdBtn, [this] { StopIdle(); });
    Listen(GetFeature<LifeItemFeature>()->OnItemUpdate, [this](BaseItemFeature&) { UpdateRefill(); });
    Listen(GetFeature<LifeItemFeature>()->OnInfiniteTimeExpireUpdated, [this] { UpdateRefill(); });
    Listen(view.OnScreenEnable, [this] {
        ScrollPages();
        AskForProducts();
    });
    Listen(view.OnScreenDisable, [this] {
        for (auto* pack : Container().GetChildControllersByType<ShopPackController>())
            pack->EnableUIParticles(false);
    });
    // The last level may have unlocked more packs.
    Listen(GetService<ClientFSM>()->OnStateChange, [this](FSMState& state) {
        if (state.Is(StateId::Lobby)) ShowPacks();
    });
    ShowPacks();
    // A view that was already active raised its enable event before the listeners above existed,
    // so the first showing is started here. PassBy must come last, because ScrollPages begins with
    // StopIdle and would cut it short.
    if (!view.IsActive()) return;
    ScrollPages();
    PassBy();
}

/// While pages turn by themselves, offers take no touches: the player may have meant the one before.
void BaseShopController::FollowPages() {
    HorizontalScrollSnap& pages = *View()->_scrollSnap;
    Listen(pages.OnSelectionPageChanged, [this](int page) { OnPageChange(page); });
    Listen(pages.OnSelectionChangeStart, [this, &pages] {
        StopIdle();
        // A drag is the player's own doing, so it leaves the offers open to touch. Other turns
        // block them until the pages have rested for the debounce time.
        if (!pages.Dragging()) LetOffersTakeTouches(false);
    });
    Listen(pages.OnSelectionChangeEnd, [this](int) {
        _debounce = View()->Engine().tweens->DelayedCall(View(), Input::DebounceTime,
                                                         [this] { LetOffersTakeTouches(true); });
    });
}

void BaseShopController::LetOffersTakeTouches(bool canBeTouched) {
    // A pending unlock from the turn before would otherwise fire in the middle of the new one and
    // let touches through.
    if (_debounce) _debounce->Kill();
    View()->_scrollSnap->Content()->Get<CanvasGroup>()->SetBlocksTouches(canBeTouched);
}

/// Who could not be told at the start what there is to buy is told as soon as they come to look.
void BaseShopController::AskForProducts() {
    auto* shop = GetFeature<ShopFeature>();
    if (shop->HasProducts()) return;
    // The outcome is not looked at: AddPacks skips a pack whose product is still unknown, so a
    // failed fetch adds nothing for it.
    shop->FetchProducts(WhileAlive([this](const Result&) {
        ShowPacks();
        ScrollPages();
    }));
}

void BaseShopController::ShowPacks() {
    const ShopGameContent* shop = GetFeature<ShopFeature>()->ShopConfig();
    if (!shop) return;
    const BaseShopView& view = *View();
    for (const ShopCategoryData& category : shop->categories) {
        // A category is matched by its name, and one with any other name than these two is not
        // shown.
        for (const auto& [name, group] :
             {std::pair("Coins", view._coinsContainer), {"Powerups", view._powerupsContainer}}) {
            if (category.name == name) AddPacks(category.packs, *group, *group->Find("packs"));
        }
    }
    PlaceRefill(false);  // the others are counted without it
    AddPacks(shop->bundles, *view._salesContainer, *view._scrollSnap->Content());
    PlaceRefill(IsRefillNeeded());
}

void BaseShopController::AddPacks(const std::vector<ShopPackData>& packs, SceneObject& group,
                                  SceneObject& container) {
    const auto* shop = GetFeature<ShopFeature>();
    const auto* user = GetFeature<UserStateFeature>();
    const Engine& engine = View()->Engine();
    // Counts the packs on offer, those already shown included, so that a new one lands in its
    // configured order. With A, B, C and B locked, A gets 0 and C gets 1; once B is unlocked, A is
    // found, B is created at 1 and C moves on to 2.
    int place = 0;
    for (const ShopPackData& pack : packs) {
        const ShopProductData* product = shop->TryGetProduct(pack.shopProduct);
        if (!product || !user->HasReached(pack.unlockLevel) || !shop->IsForSale(*product)) continue;
        if (!container.Find(product->id)) {
            SceneObject* object = engine.views->Create(View()->GetScene(), pack.packPrefab, &container);
            auto* view = object ? object->Get<ShopPackView>() : nullptr;
            if (!view) continue;
            // The name is what Find looks for above, and so keeps a repeated ShowPacks from adding
            // the same product twice.
            object->SetName(product->id);
            view->_purchaseBtn->Object().SetName(product->id);  // which is what scripts press
            object->SetSiblingIndex(place);
            Create<ShopPackController>(*product, pack).Initialize(*view, true);
            Listen(view->_purchaseBtn, [this] { StopIdle(); });
            if (!pack.bulletPrefab.empty())
                AddBullet(engine.views->Create(View()->GetScene(), pack.bulletPrefab,
                                               View()->_bulletsContainer.Get()));
        }
        ++place;
    }
    group.SetActive(place > 0);
}

void BaseShopController::AddBullet(SceneObject* bullet) {
    if (!bullet) return;
    Listen(Ref(bullet->Get<ExtendedButton>()), [this, bullet] {
        StopIdle();
        // The index is read at the press and not when the bullet is wired, because the refill's
        // bullet comes and goes at the front: a bullet at 0 stands at 1 while the refill is there.
        View()->_scrollSnap->ChangePage(bullet->SiblingIndex());
    });
}

void BaseShopController::OnPageChange(int page) {
    int index = 0;
    // Page and bullet share an index, so page 1 lights the second bullet and puts out the rest.
    // Each bullet needs a child named "on".
    for (const auto& bullet : View()->_bulletsContainer->Children())
        bullet->Find("on")->SetActive(index++ == page);
}

bool BaseShopController::IsRefillNeeded() const {
    const auto* lives = GetFeature<LifeItemFeature>();
    return lives->GetAmount() <= 1 && !lives->IsInfiniteLives();
}

/// Makes the refill of lives the first page, or takes it away.
void BaseShopController::PlaceRefill(bool isThere) {
    const BaseShopView& view = *View();
    HorizontalScrollSnap& pages = *view._scrollSnap;
    const auto place = [&](SceneObject& object, SceneObject& container) {
        // When taken away, the refill is parked, inactive, under the shop's own object, so that it
        // is no longer among the children of the strip or of the bullets.
        object.SetParent(isThere ? &container : &view.Object(), KeepPlace::Local);
        object.SetSiblingIndex(0);
        object.SetActive(isThere);
    };
    place(*view._lifeRefillPack, *pages.Content());
    place(*view._lifeRefillBullet, *view._bulletsContainer);
    // AddPacks has set this same object by the number of bundles; the page count decides last.
    view._salesContainer->SetActive(pages.PagesCount() > 0);
    pages.ArrangePages();
    // The current page can keep its number while the bullets have shifted by one, so the lights
    // are set again by hand.
    OnPageChange(pages.CurrentPage());
}

/// Whoever has got new lives here sees them arrive, before the page goes.
void BaseShopController::UpdateRefill() {
    constexpr float arrivalTime = 2;
    if (IsRefillNeeded()) return BringOrTakeRefill();
    // The need is checked again after the delay, so a player who has lost the new life by then
    // keeps the refill.
    View()->Engine().tweens->DelayedCall(View(), arrivalTime, [this] { BringOrTakeRefill(); });
}

void BaseShopController::BringOrTakeRefill() {
    const bool isThere = IsRefillNeeded();
    if (isThere == View()->_lifeRefillPack->IsActiveSelf()) return;
    HorizontalScrollSnap& pages = *View()->_scrollSnap;
    // Everything behind the refill shifts by one page, so the target shifts too: from page 2 to 3
    // when it comes, to 1 when it goes. Leaving page 0 would give -1, hence the lower bound. The
    // page is read before PlaceRefill rearranges the strip.
    const int page = std::max(pages.CurrentPage() + (isThere ? 1 : -1), 0);
    PlaceRefill(isThere);
    pages.Hold();
    pages.SetNormalizedPosition({static_cast<float>(page) * pages.PageSize(), 0});
    pages.ScrollToClosest();
}

/// Shows the first page, without turning on to the next.
void BaseShopController::ScrollPages() {
    StopIdle();
    PlaceRefill(IsRefillNeeded());
    View()->_scrollSnap->ChangePage(0);
    SwitchOnParticles(0);
}

/// Scrolls through all pages once, from the last to the first.
void BaseShopController::PassBy() {
    HorizontalScrollSnap& pages = *View()->_scrollSnap;
    if (pages.PagesCount() == 0) return;
    pages.Hold();
    const auto move = [&pages](float position) { pages.SetNormalizedPosition({position, 0}); };
    // Jumps to the far end at once, so that the tween from 1 down to 0 starts where the strip
    // already stands.
    move(1);
    _passingBy = View()->Engine().tweens->To(
        View(), [] { return 1.0f; }, move, 0.0f, View()->_initialScrollDuration);
    _passingBy->SetEase(Ease::InOutSine)->OnComplete([this, &pages] {
        pages.ScrollToClosest();
        WaitForNextPage();
    });
}

/// Particles come on for one pack a frame.
void BaseShopController::SwitchOnParticles(size_t pack) {
    const auto packs = Container().GetChildControllersByType<ShopPackController>();
    // The chain ends after the last pack, or as soon as the shop is no longer active; ScrollPages
    // starts it anew from 0. With three packs, the fourth call returns here.
    if (pack >= packs.size() || !View()->IsActive()) return;
    packs[pack]->EnableUIParticles(true);
    GetService<MonoService>()->WaitForUpdateFrames(1,
                                                   WhileAlive([this, pack] { SwitchOnParticles(pack + 1); }));
}

void BaseShopController::WaitForNextPage() {
    _nextPage = View()->Engine().tweens->DelayedCall(View(), View()->_idleScrollDelay, [this] {
        HorizontalScrollSnap& pages = *View()->_scrollSnap;
        // Wraps around: on page 2 of 3, (2 + 1) % 3 gives 0. The lower bound of 1 avoids a
        // division by zero when there are no pages.
        pages.ChangePage((pages.CurrentPage() + 1) % std::max(pages.PagesCount(), 1));
        // The next wait is set after the turn, since the start of a page change runs StopIdle,
        // which kills the wait held in _nextPage.
        WaitForNextPage();
    });
}

/// Stops for good, once all pages have passed by.
void BaseShopController::StopIdle() {
    if (_nextPage) _nextPage->Kill();
    // Cutting the first pass short only snaps to a page and starts the idle turning. The next call
    // finds _passingBy inactive, so it kills the wait and sets no new one.
    if (!_passingBy || !_passingBy->IsActive()) return;
    _passingBy->Kill();
    View()->_scrollSnap->ScrollToClosest();
    WaitForNextPage();
}

}  // namespace vantrel

#include "game/pastimes/cookie/fortune_cookie_popup.h"

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "engine/ui/image.h"
#include "framework/platform/feedback.h"
#include "framework/states/fsm.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/rewards/reward_flight_view.h"
#include "game/goods/rewards/reward_text.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/pastimes/cookie/fortune_cookie_feature.h"
#include "game/people/profile/edit_profile_feature.h"

namespace vantrel {

namespace {

constexpr float RevealTime = 0.3f, NextRoundDelay = 1.3f, BadLuckDelay = 0.8f;

}  // namespace

void FortuneCookiePopupController::OnViewLoaded() {
    FortuneCookiePopup& view = *View();
    for (size_t i = 0; i < view._cookies.size(); ++i) {
        Listen(view._cookies[i], [this, i] { OnCookieClick(i); });
    }
    Listen(view._playButton, [this] { Play(); });
    Listen(view._claimButton, [this] { Claim(); });
    Listen(view._continueButton, [this] { Continue(); });
    Listen(view._giveUpButton, [this] { GiveUp(); });
    auto* feature = GetFeature<FortuneCookieFeature>();
    Listen(view._watchAdButton, [this, feature] { feature->PlayOnWatchAd(WhileAlive([this] { Begin(); })); });
    Listen(view._continueWatchAdButton,
           [this, feature] { feature->ContinueOnWatchAd(WhileAlive([this] { GoOn(0); })); });
    ShowIntro();
}

void FortuneCookiePopupController::ShowIntro() {
    const auto* feature = GetFeature<FortuneCookieFeature>();
    FortuneCookiePopup& view = *View();
    const bool isFree = feature->GetNextFreeTimeLeft() <= 0;
    view._freeLabel->SetActive(isFree);
    view._priceView->SetActive(!isFree);
    view._playPrice->SetText(ShortAmount(feature->Rules() ? feature->Rules()->playPrice : 0));
    view._watchAdButton->Object().SetActive(feature->IsAdPlayAllowed());
    view._intro->SetActive(true);
    view._gameplay->SetActive(false);
    view._badLuck->SetActive(false);
    view._closeButton->Object().SetActive(true);
}

void FortuneCookiePopupController::Play() {
    auto* feature = GetFeature<FortuneCookieFeature>();
    if (!feature->Rules()) return;
    const bool isFree = feature->GetNextFreeTimeLeft() <= 0;
    if (!feature->TryPlay()) {
        GetFeature<ShopFeature>()->OfferCoins(View()->_playButton->Object(), OutOfCoinsReason::Cookies);
        return;
    }
    if (!isFree) return Begin();
    View()->_intro->SetActive(false);
    View()->_closeButton->Object().SetActive(false);
    GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::FortuneCookiesFreePlay,
                                               WhileAlive([this] { Begin(); }));
}

void FortuneCookiePopupController::Begin() {
    _game.emplace(*GetFeature<FortuneCookieFeature>()->Rules(), static_cast<int>(View()->_cookies.size()),
                  *View()->Engine().random);
    View()->_intro->SetActive(false);
    View()->_gameplay->SetActive(true);
    View()->_closeButton->Object().SetActive(false);
    ShowRound();
    GetFeature<FortuneCookieFeature>()->ShowFirstTimeInfo();
}

void FortuneCookiePopupController::ShowRound() {
    FortuneCookiePopup& view = *View();
    view._claimButton->Object().SetActive(_game->Round() > 1);
    view._total->Show(_game->Total());
    if (_game->IsOver()) {
        view._callout->Translate("All rounds won!");
        GetFeature<EditProfileFeature>()->UpdateLockedAvatarProgress(AvatarRuleKind::ClaimCookieRule);
        return SetCookiesActive(false);
    }
    view._round->Translate(
        "Round {0} of {1}",
        std::vector<std::string>{std::to_string(_game->Round()), std::to_string(_game->RoundsCount())});
    view._callout->Translate(_game->IsGolden() ? "A golden round: everything counts twice!"
                                               : "Break one of them.");
    _opened.assign(view._cookies.size(), false);
    for (const auto& cookie : view._cookies) {
        cookie->Object().Find("cookie")->SetActive(true);
        cookie->Object().Find("cat")->SetActive(false);
        cookie->Object().Find("reward")->SetActive(false);
    }
    SetCookiesActive(true);
}

void FortuneCookiePopupController::SetCookiesActive(bool isActive) {
    for (size_t i = 0; i < View()->_cookies.size(); ++i) {
        View()->_cookies[i]->SetInteractable(isActive && !(i < _opened.size() && _opened[i]));
    }
}

void FortuneCookiePopupController::Open(size_t cookie, const CookieGame::Cookie& content) {
    SceneObject& object = View()->_cookies[cookie]->Object();
    object.Find("cookie")->SetActive(false);
    SceneObject& inside = *object.Find(content.isBadLuck ? "cat" : "reward");
    if (!content.isBadLuck) inside.Get<RewardCardsView>()->Show(content.items);
    const Vec2 scale = inside.LocalScale();
    inside.SetActive(true);
    inside.SetLocalScale(0);
    View()->Engine().tweens->Scale(inside, scale, RevealTime)->SetEase(Ease::OutBack);
}

void FortuneCookiePopupController::OnCookieClick(size_t cookie) {
    if (!_game || _game->IsOver() || _opened[cookie]) return;
    const CookieGame::Cookie content = _game->Cookies()[cookie];
    _opened[cookie] = true;
    GetService<IBIAnalyticsService>()->Emit(
        BIAnalyticsEvent::fc_click_cookie, EventCategory::completed,
        {{"reward_name", content.isBadLuck ? "Bad Luck" : "Reward"}, {"cookies_opened", _game->Round()}});
    SetCookiesActive(false);
    View()->_claimButton->Object().SetActive(false);
    Open(cookie, content);
    Tweens& tweens = *View()->Engine().tweens;
    if (_game->Pick(cookie)) {
        PlaySound("sfx_reveal");
        tweens.DelayedCall(View(), NextRoundDelay, [this] { ShowRound(); });
        return;
    }
    PlaySound("sfx_lose");
    View()->_callout->Translate("The cat was faster.");
    tweens.DelayedCall(View(), BadLuckDelay, [this] {
        View()->_continuePrice->SetText(ShortAmount(_game->ContinuePrice()));
        View()->_continueWatchAdButton->Object().SetActive(
            GetFeature<FortuneCookieFeature>()->IsAdContinueAllowed());
        View()->_badLuck->SetActive(true);
    });
}

void FortuneCookiePopupController::Continue() {
    if (!GetFeature<FortuneCookieFeature>()->TryContinue(_game->ContinuePrice())) {
        GetFeature<ShopFeature>()->OfferCoins(View()->_continueButton->Object(), OutOfCoinsReason::Cookies);
        return;
    }
    GoOn(_game->ContinuePrice());
}

void FortuneCookiePopupController::TellBadLuck(Value::Map decision, int price) const {
    Items paid;
    paid._coins = {{price}};
    decision.insert(decision.end(),
                    {{"cookies_opened", _game->Round()}, {"continue_price", _game->ContinuePrice()}});
    GetService<IBIAnalyticsService>()->EmitFlow(BIAnalyticsEvent::fc_keep_progress, CurrencyFlowType::Out,
                                                paid, std::move(decision));
}

/// For nothing after an advertisement.
void FortuneCookiePopupController::GoOn(int price) {
    TellBadLuck({{"is_continue", true}, {"watch_ad", price == 0}, {"type", price == 0 ? "ad" : "coins"}},
                price);
    View()->_badLuck->SetActive(false);
    View()->_claimButton->Object().SetActive(_game->Round() > 1);
    View()->_callout->Translate("Break one of them.");
    SetCookiesActive(true);
}

void FortuneCookiePopupController::GiveUp() {
    TellBadLuck({{"is_continue", false}, {"watch_ad", false}}, 0);
    _game.reset();
    ShowIntro();
}

void FortuneCookiePopupController::Claim() {
    if (!_game) return;
    GetService<IBIAnalyticsService>()->EmitFlow(BIAnalyticsEvent::egs_fc, CurrencyFlowType::In,
                                                _game->Total(), {{"cookies_opened", _game->Round() - 1}});
    const Items total = _game->Total();
    _game.reset();
    SetCookiesActive(false);
    View()->_claimButton->SetInteractable(false);
    PlaySound("sfx_win");
    CollectReward(
        total, *View()->_total, [&] { GetService<InventoryService>()->Deposit(total); }, WhileAlive([this] {
            View()->_claimButton->SetInteractable(true);
            ShowIntro();
            GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::RewardFortuneCookies);
        }));
}

BaseController* FortuneCookieIcon::CreateController(BaseController& parent) {
    return &parent.CreateOver<FortuneCookieIconController>(*this);
}

void FortuneCookieIconController::OnViewLoaded() {
    auto* feature = GetFeature<FortuneCookieFeature>();
    Listen(feature->onStateUpdated, [this] { Refresh(); });
    Listen(GetService<ClientFSM>()->OnStateChange, [this](FSMState&) { Refresh(); });
    Listen(View()->_button, [feature] { feature->ShowFortuneCookiePopup(); });
    Refresh();
}

void FortuneCookieIconController::Refresh() {
    const auto* feature = GetFeature<FortuneCookieFeature>();
    View()->_button->Object().SetActive(feature->IsEnabled());
    View()->_freeSign->SetActive(feature->GetNextFreeTimeLeft() <= 0);
}

}  // namespace vantrel

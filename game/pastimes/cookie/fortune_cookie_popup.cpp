#include "game/pastimes/cookie/fortune_cookie_popup.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/goods/rewards/reward_text.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/items/item_kinds.h"
#include "game/pastimes/cookie/fortune_cookie_feature.h"
#include "game/people/profile/edit_profile_feature.h"

namespace vantrel {

namespace {

constexpr float NextCookieDelay = 0.09f;
constexpr float FallTime = 0.46f;  ///< of a cookie, as in its clip

}  // namespace

void FortuneCookiePopupController::OnViewLoaded() {
    FortuneCookiePopup& view = *View();
    auto* feature = GetFeature<FortuneCookieFeature>();
    CreateCookies();
    Listen(view._playButton, [this] { Play(); });
    Listen(view._watchAdButton, [this] { PlayOnWatchAd(); });
    Listen(view._infoButton, [feature] { feature->ShowInfoPopup(); });
    Listen(view._claimButton, [this] { AskForClaim(); });
    Listen(view._claimYesButton, [this] { Claim(*View()->_total); });
    Listen(view._claimNoButton, [this] {
        View()->_claimConfirm->SetActive(false);
        Debounce();  // there is a cookie below it
        LetPick(true);
    });
    Listen(view._finalClaimButton, [this] { Claim(*View()->_finalReward); });
    Listen(view._continueButton, [this] { Continue(); });
    Listen(view._continueWatchAdButton, [this, feature] {
        feature->ContinueOnWatchAd(_game->Total(), WhileAlive([this] { GoOn(true); }));
    });
    Listen(view._giveUpButton, [this] { GiveUp(); });
    view._debugButton->Object().SetActive(feature->IsForTesters());
    Listen(view._debugButton, [this] {
        for (const auto& cookie : _cookies) cookie->ToggleDebugReward();
    });
    Listen(feature->OnStateUpdated, [this] { ShowPrice(); });
    PlaySound("sfx_cookies_enter");
    ShowIntro();
}

/// Cookies are as large as the tray lets them be.
void FortuneCookiePopupController::CreateCookies() {
    SceneObject& first = View()->_cookie->Object();
    const int count = std::max(GetFeature<FortuneCookieFeature>()->CookiesPerRound(), 1);
    const Vec2 size = first.Rect()->Size(), room = View()->_tray->Rect()->Size();
    const auto [columns, scale] = FitCards(count, size, {}, room);
    const int rows = (count + columns - 1) / columns;
    first.SetLocalScale(scale);  // a button keeps the scale that it is made with
    for (int i = 0; i < count; ++i) {
        const int row = i / columns, inRow = std::min(columns, count - row * columns);
        SceneObject& object = first.Copy(first.Parent());
        object.SetName("cookie" + std::to_string(i + 1));
        object.Rect()->SetAnchoredPosition(
            {(static_cast<float>(i % columns) - static_cast<float>(inRow - 1) / 2) * size.x * scale,
             (static_cast<float>(rows - 1) / 2 - static_cast<float>(row)) * size.y * scale});
        auto& cookie = *object.Get<FortuneCookieView>();
        Listen(cookie._button, [this, i] { OnCookieClick(static_cast<size_t>(i)); });
        _cookies.push_back(cookie);
    }
    first.SetActive(false);
}

void FortuneCookiePopupController::ShowIntro() {
    FortuneCookiePopup& view = *View();
    _game.reset();
    _hasPicked = false;
    view._intro->SetActive(true);
    view._closeButton->Object().SetActive(true);
    for (const auto& object :
         {view._gameplay, view._badLuck, view._paw, view._claimConfirm, view._finale, view._goldenLight})
        object->SetActive(false);
    view._tray->SetActive(true);
    for (size_t i = 0; i < _cookies.size(); ++i)
        _cookies[i]->Lay({}, false, NextCookieDelay * static_cast<float>(i));
    LetPick(false);
    view._cat->Say({}, CatAnimations::Idle);
    view._grandma->Object().SetActive(false);
    After(0.5f, [this] {
        if (_game) return;
        PlaySound("sfx_cookies_grandma_voice");
        View()->_grandma->Say(View()->_grandmaCallouts);
    });
    ShowPrice();
}

/// What is won stays with the player when the cycle ends, so only a popup without a game closes then.
void FortuneCookiePopupController::ShowPrice() {
    if (_game) return;
    const auto* feature = GetFeature<FortuneCookieFeature>();
    FortuneCookiePopup& view = *View();
    if (!feature->IsEnabled()) return view.Close();
    const int64_t freeTimeLeft = feature->GetNextFreeTimeLeft();
    const bool isFree = freeTimeLeft <= 0;
    view._freeLabel->SetActive(isFree);
    view._priceView->SetActive(!isFree);
    view._playPrice->SetText(PriceText(feature->FortuneCookieGameContent()->playPrice));
    view._watchAdButton->Object().SetActive(feature->IsAdPlayAllowed());
    view._freeCookieTimer->StopTime();
    view._freeCookieTimer->Object().SetActive(!isFree);
    if (!isFree) view._freeCookieTimer->SetTime(freeTimeLeft + 1, WhileAlive([this] { ShowPrice(); }));
    view._featureTimer->SetTime(feature->GetFeatureExpiresAtTime(), WhileAlive([this] { ShowPrice(); }));
}

void FortuneCookiePopupController::Play() {
    auto* feature = GetFeature<FortuneCookieFeature>();
    const bool isFree = feature->GetNextFreeTimeLeft() <= 0;
    if (!feature->TryPlay()) {
        GetFeature<ShopFeature>()->OfferCoins(View()->_playButton->Object(), OutOfCoinsReason::Cookies);
        return;
    }
    DealGame();
    if (!isFree) return Begin();
    GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::FortuneCookiesFreePlay,
                                               WhileAlive([this] { Begin(); }));
}

void FortuneCookiePopupController::PlayOnWatchAd() {
    DealGame();
    GetFeature<FortuneCookieFeature>()->PlayOnWatchAd(
        WhileAlive([this](const Result& result) { result.Success() ? Begin() : ShowIntro(); }));
}

/// From here on the player has a game, by the rules of this moment. The window stays for it, also while an
/// advertisement runs first and the cycle ends.
void FortuneCookiePopupController::DealGame() {
    FortuneCookiePopup& view = *View();
    _game.emplace(*GetFeature<FortuneCookieFeature>()->FortuneCookieGameContent(),
                  static_cast<int>(_cookies.size()), *view.Engine().random);
    view._intro->SetActive(false);
    view._closeButton->Object().SetActive(false);
}

void FortuneCookiePopupController::Begin() {
    FortuneCookiePopup& view = *View();
    view._gameplay->SetActive(true);
    view._rounds->Show(_game->Rounds());
    view._total->Show({});
    PlaySound("sfx_cookies_start_round");
    StartRound();
    constexpr float untilThePlayerHasRead = 2.5f;
    After(untilThePlayerHasRead, [this] {
        if (_game && !_hasPicked) View()->_cat->Say(View()->_cat->_firstPickCallouts, CatAnimations::Idle);
    });
    GetFeature<FortuneCookieFeature>()->ShowFirstTimeInfo();
}

void FortuneCookiePopupController::StartRound() {
    FortuneCookiePopup& view = *View();
    FortuneCookieCat& cat = *view._cat;
    const bool isGolden = _game->IsGolden();
    view._goldenLight->SetActive(isGolden);
    if (isGolden) PlaySound("sfx_cookies_double_reward_popup");
    cat.Say(isGolden     ? cat._goldenCallouts
            : _hasPicked ? cat._pickCallouts
                         : cat._introCallouts,
            CatAnimations::Idle);
    for (size_t i = 0; i < _cookies.size(); ++i)
        _cookies[i]->Lay(_game->Cookies()[i], isGolden, NextCookieDelay * static_cast<float>(i));
    // One that is opened in the air would be shut again when it lands.
    LetPick(false);
    After(NextCookieDelay * static_cast<float>(_cookies.size() - 1) + FallTime, [this] { LetPick(true); });
}

void FortuneCookiePopupController::LetPick(bool canPick) {
    for (size_t i = 0; i < _cookies.size(); ++i)
        _cookies[i]->_button->SetInteractable(canPick && _game && !_game->Cookies()[i].isOpen);
    View()->_claimButton->Object().SetActive(canPick && _game && _game->Round() > 1);
}

void FortuneCookiePopupController::After(float seconds, std::function<void()> next) {
    View()->Engine().tweens->DelayedCall(View(), seconds, std::move(next));
}

void FortuneCookiePopupController::Raise(SceneObject& panel) {
    panel.SetActive(true);
    panel.SetLocalScale(0.6f);
    View()->Engine().tweens->Scale(panel, 1, 0.3f)->SetEase(Ease::OutBack);
}

void FortuneCookiePopupController::OnCookieClick(size_t cookie) {
    if (!_game || _game->IsOver() || _game->Cookies()[cookie].isOpen) return;
    const std::vector<CookieGame::Cookie> round = _game->Cookies();
    const CookieGame::Cookie& content = round[cookie];
    _hasPicked = true;
    TrackEvent(BIAnalyticsEvent::fc_click_cookie,
               {{"game_id", GetFeature<FortuneCookieFeature>()->GameId()},
                {"reward_name", content.isBadLuck ? "Bad Luck" : content.name},
                {"cookies_opened", _game->Round()}});
    LetPick(false);
    _cookies[cookie]->PlayRewardAnimation();
    const bool isWon = _game->Pick(cookie);
    if (_game->IsOver())
        GetFeature<EditProfileFeature>()->UpdateLockedAvatarProgress(AvatarRuleKind::ClaimCookieRule);
    GetFeature<FortuneCookieFeature>()->KeepBasket(isWon ? _game->Total() : Items());
    if (isWon) return Win(cookie, round);
    After(View()->WinLoseCalloutDelay, [this] {
        View()->_cat->Say(View()->_cat->_loseCallouts, CatAnimations::Lose);
        View()->_paw->SetActive(true);
    });
    After(View()->ClaimOrNextDelay, [this, cookie] {
        _cookies[cookie]->HideCookie();
        ShowBadLuck();
    });
}

void FortuneCookiePopupController::PlayConfettiParticles(bool isSpecial) {
    (isSpecial ? View()->_specialConfetti : View()->_confetti)->Play();
    PlaySound(isSpecial ? "sfx_cookies_confetti_special" : "sfx_cookies_confetti_normal");
}

/// First the player sees what it was, then what the others would have been, and then it is in the basket.
void FortuneCookiePopupController::Win(size_t cookie, const std::vector<CookieGame::Cookie>& round) {
    FortuneCookiePopup& view = *View();
    After(view.WinLoseCalloutDelay, [this, isSpecial = round[cookie].isSpecial] {
        FortuneCookieCat& cat = *View()->_cat;
        cat.Say(isSpecial ? cat._specialWinCallouts : cat._winCallouts,
                isSpecial ? CatAnimations::WinBig : CatAnimations::Win);
        PlayConfettiParticles(isSpecial);
    });
    After(view.MissedCookieRevealDelay, [this, cookie, round] {
        for (size_t i = 0; i < _cookies.size(); ++i) {
            if (i != cookie && !round[i].isOpen) _cookies[i]->PlayMissAnimation();
        }
    });
    After(view.RewardFlyDelay, [this, cookie] {
        _cookies[cookie]->FlyRewardToPosition(
            View()->Object(), *View()->_basket, WhileAlive([this] {
                View()->_total->Show(_game->Total());
                View()->Engine().tweens->PunchScale(*View()->_basket, {0.15f, 0.15f}, 0.35f, 3);
                PlaySound("sfx_coin");
                AdvanceRound();
            }));
    });
}

void FortuneCookiePopupController::AdvanceRound() {
    PlaySound("sfx_cookies_switch_round");
    View()->_rounds->MoveTo(_game->Round(), View()->_roundsMoveDuration);
    After(View()->_roundsMoveDuration,
          [this] { _game->IsOver() ? PlayNoMoreRoundsAnimation() : StartRound(); });
}

void FortuneCookiePopupController::ShowBadLuck() {
    FortuneCookiePopup& view = *View();
    const bool canGoOn = _game->CanPick();
    view._continuePrice->SetText(PriceText(_game->ContinuePrice()));
    view._continueButton->Object().SetActive(canGoOn);
    view._continueWatchAdButton->Object().SetActive(
        canGoOn && GetFeature<FortuneCookieFeature>()->IsAdContinueAllowed());
    PlaySound("sfx_cookies_bad_luck_popup");
    Raise(*view._badLuck);
}

void FortuneCookiePopupController::Continue() {
    if (!GetFeature<FortuneCookieFeature>()->TryContinue(_game->ContinuePrice(), _game->Total())) {
        GetFeature<ShopFeature>()->OfferCoins(View()->_continueButton->Object());
        return;
    }
    GoOn(false);
}

void FortuneCookiePopupController::TellBadLuck(Value::Map decision, int price) const {
    decision.insert(decision.end(), {{"game_id", GetFeature<FortuneCookieFeature>()->GameId()},
                                     {"cookies_opened", _game->Round()},
                                     {"continue_price", _game->ContinuePrice()}});
    TrackFlow(BIAnalyticsEvent::fc_keep_progress, CurrencyFlowType::Out, Some(ItemType::Coins, price),
              std::move(decision));
}

void FortuneCookiePopupController::GoOn(bool hasWatchedAd) {
    TellBadLuck({{"is_continue", true}, {"watch_ad", hasWatchedAd}, {"type", hasWatchedAd ? "ad" : "coins"}},
                hasWatchedAd ? 0 : _game->ContinuePrice());
    FortuneCookiePopup& view = *View();
    view._badLuck->SetActive(false);
    view._paw->SetActive(false);
    view._cat->Say(view._cat->_continueCallouts, CatAnimations::Idle);
    Debounce();
    LetPick(true);
}

void FortuneCookiePopupController::GiveUp() {
    TellBadLuck({{"is_continue", false}, {"watch_ad", false}}, 0);
    ShowIntro();
}

void FortuneCookiePopupController::AskForClaim() {
    LetPick(false);
    const int left = _game->RoundsCount() - _game->Round() + 1;
    View()->_roundsLeft->Translate(left == 1 ? "One more round is waiting." : "{0} more rounds are waiting.",
                                   {std::to_string(left)});
    Raise(*View()->_claimConfirm);
}

/// The basket is poured out on the tray, one thing after the other.
void FortuneCookiePopupController::PlayNoMoreRoundsAnimation() {
    constexpr float untilPoured = 0.5f;
    FortuneCookiePopup& view = *View();
    PlaySound("sfx_cookies_end_game");
    view._cat->Say(view._cat->_endCallouts, CatAnimations::WinBig);
    PlayConfettiParticles(true);
    view._goldenLight->SetActive(true);
    view._tray->SetActive(false);
    view._gameplay->SetActive(false);
    view._finalClaimButton->Object().SetActive(false);
    Raise(*view._finale);
    view._finalReward->Show({});
    After(untilPoured, [this] {
        constexpr float countTime = 1.4f;
        View()->_finalReward->DealAndCount(_game->Total());
        View()->_confetti->Play();
        After(countTime, [this] { Raise(View()->_finalClaimButton->Object()); });
    });
}

void FortuneCookiePopupController::Claim(const PackageViewV2& from) {
    constexpr float untilCountersLeave = 0.4f;  // the next level's button would lie on the one to play again
    if (!_game) return;
    const Items total = _game->Total();
    _game.reset();
    LetPick(false);
    View()->_claimConfirm->SetActive(false);
    View()->_finalClaimButton->Object().SetActive(false);
    PlaySound("sfx_win");
    CollectReward(
        total, from, [cookies = GetFeature<FortuneCookieFeature>()] { cookies->ClaimBasket(); },
        WhileAlive([this] {
            After(untilCountersLeave, [this] {
                ShowIntro();
                GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::RewardFortuneCookies);
            });
        }));
}

BaseController* FortuneCookieIcon::CreateController(BaseController& parent) {
    return &parent.CreateOver<IconOf<FortuneCookieFeature>>(*this);
}

}  // namespace vantrel

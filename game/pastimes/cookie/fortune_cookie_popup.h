#pragma once

#include <optional>

#include "engine/records/value.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/goods/notices/pastime_icon.h"
#include "game/pastimes/cookie/fortune_cookie_cat.h"
#include "game/pastimes/cookie/fortune_cookie_rounds.h"
#include "game/pastimes/cookie/fortune_cookie_view.h"

namespace vantrel {

class FortuneCookiePopup : public BasePopupView {
public:
    Ref<FortuneCookieCat> _cat;
    Ref<FortuneCookieRounds> _rounds;
    Ref<SceneObject> _tray;          ///< on which the cookies lie
    Ref<FortuneCookieView> _cookie;  ///< copied for each
    Ref<ExtendedButton> _infoButton, _debugButton;

    // Before a game:
    Ref<SceneObject> _intro, _freeLabel, _priceView;
    Ref<ExtendedButton> _playButton, _watchAdButton;
    Ref<Label> _playPrice;
    Ref<TimerTextMesh> _featureTimer, _freeCookieTimer;
    Ref<CalloutBubble> _grandma;  ///< who bakes the cookies
    std::vector<std::string> _grandmaCallouts;

    // While it goes on:
    Ref<SceneObject> _gameplay, _basket, _goldenLight;
    Ref<PackageViewV2> _total;
    Ref<ExtendedButton> _claimButton;

    // When the cat wants to be paid, and when the player could go:
    Ref<SceneObject> _badLuck, _paw, _claimConfirm;
    Ref<ExtendedButton> _continueButton, _continueWatchAdButton, _giveUpButton, _claimYesButton,
        _claimNoButton;
    Ref<Label> _continuePrice;
    Ref<ExtendedText> _roundsLeft;

    // At the end:
    Ref<SceneObject> _finale;
    Ref<PackageViewV2> _finalReward;
    Ref<ExtendedButton> _finalClaimButton;

    Ref<ParticleSystem> _confetti, _specialConfetti;

    // In seconds after a cookie was broken:
    float WinLoseCalloutDelay = 1, MissedCookieRevealDelay = 1, RewardFlyDelay = 2, ClaimOrNextDelay = 3;
    float _roundsMoveDuration = 0.5f;  ///< in which the row of rounds goes on

    BOOST_DESCRIBE_CLASS(FortuneCookiePopup, (BasePopupView),
                         (_cat, _rounds, _tray, _cookie, _infoButton, _debugButton, _intro, _freeLabel,
                          _priceView, _playButton, _watchAdButton, _playPrice, _featureTimer,
                          _freeCookieTimer, _grandma, _grandmaCallouts, _gameplay, _basket, _goldenLight,
                          _total, _claimButton, _badLuck, _paw, _claimConfirm, _continueButton,
                          _continueWatchAdButton, _giveUpButton, _claimYesButton, _claimNoButton,
                          _continuePrice, _roundsLeft, _finale, _finalReward, _finalClaimButton, _confetti,
                          _specialConfetti, WinLoseCalloutDelay, MissedCookieRevealDelay, RewardFlyDelay,
                          ClaimOrNextDelay, _roundsMoveDuration),
                         (), ())
};

/// Lets the player break cookies, one game after the other. What a game has won so far is the player's once
/// they take it home.
class FortuneCookiePopupController : public BasePopupController<FortuneCookiePopup> {
public:
    FortuneCookiePopupController() { DefaultAssetName = "FortuneCookiePopup"; }

protected:
    void OnViewLoaded() override;

private:
    void CreateCookies();
    void ShowIntro();
    void ShowPrice();
    void Play();
    void PlayOnWatchAd();
    void DealGame();
    void Begin();
    void StartRound();
    void OnCookieClick(size_t cookie);
    void Win(size_t cookie, const std::vector<CookieGame::Cookie>& round);
    void PlayConfettiParticles(bool isSpecial);
    void AdvanceRound();
    void ShowBadLuck();
    void Continue();
    void GoOn(bool hasWatchedAd);
    void TellBadLuck(Value::Map decision, int price) const;
    void GiveUp();
    void AskForClaim();
    void PlayNoMoreRoundsAnimation();
    void Claim(const PackageViewV2& from);
    void LetPick(bool canPick);
    /// Brings a panel up, with a little spring.
    void Raise(SceneObject& panel);
    void After(float seconds, std::function<void()> next);

    std::vector<Ref<FortuneCookieView>> _cookies;
    std::optional<CookieGame> _game;
    bool _hasPicked = false;
};

/// The fortune cookies' button in the lobby.
class FortuneCookieIcon : public PastimeIconView {
public:
    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(FortuneCookieIcon, (PastimeIconView), (), (), ())
};

}  // namespace vantrel

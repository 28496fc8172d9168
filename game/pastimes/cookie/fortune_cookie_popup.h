#pragma once

#include <optional>

#include "engine/records/value.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/timer_text_label.h"
#include "game/goods/rewards/reward_cards_view.h"
#include "game/pastimes/cookie/cookie_game.h"

namespace vantrel {

class FortuneCookiePopup : public BasePopupView {
public:
    Ref<SceneObject> _intro, _gameplay, _badLuck;
    Ref<ExtendedButton> _playButton, _watchAdButton, _claimButton, _continueButton, _continueWatchAdButton,
        _giveUpButton;
    Ref<Label> _playPrice, _continuePrice;
    Ref<SceneObject> _freeLabel, _priceView;
    Ref<ExtendedText> _round, _callout;
    std::vector<Ref<ExtendedButton>> _cookies;  ///< each with "cookie", "cat" and "reward" in it
    Ref<RewardCardsView> _total;

    BOOST_DESCRIBE_CLASS(FortuneCookiePopup, (BasePopupView),
                         (_intro, _gameplay, _badLuck, _playButton, _watchAdButton, _claimButton,
                          _continueButton, _continueWatchAdButton, _giveUpButton, _playPrice, _continuePrice,
                          _freeLabel, _priceView, _round, _callout, _cookies, _total),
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
    void ShowIntro();
    void Play();
    void Begin();
    void ShowRound();
    void OnCookieClick(size_t cookie);
    void Open(size_t cookie, const CookieGame::Cookie& content);
    void Continue();
    void GoOn(int price);
    void TellBadLuck(Value::Map decision, int price) const;
    void GiveUp();
    void Claim();
    void SetCookiesActive(bool isActive);

    std::optional<CookieGame> _game;
    std::vector<bool> _opened;
};

/// The fortune cookies' button in the lobby, as long as there are any.
class FortuneCookieIcon : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<SceneObject> _freeSign;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(FortuneCookieIcon, (BaseView), (_button, _freeSign), (), ())
};

class FortuneCookieIconController : public BaseViewController<FortuneCookieIcon> {
protected:
    void OnViewLoaded() override;
    void InitializeAutoInTransition() override {}

private:
    void Refresh();
};

}  // namespace vantrel

#pragma once

#include "framework/core/feature_resolver.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_label.h"
#include "game/items/items.h"

namespace vantrel {

/// After a full rack: go on for coins, or give up, as long as there are lives.
class GameOverFeature : public BaseFeature {
public:
    int64_t ContinuePrice() const;
    /// False when the coins do not suffice.
    bool TryPlayOnPrice();
    /// The same for watching an advertisement, a few times in each level.
    bool IsWatchAdAvailable() const;
    void TryPlayOnWatchAd(std::function<void()> onPlayOn);
    /// The level begins anew; without a life, the player hears how to get one first.
    void GiveUp();

    int64_t RefillPrice() const;
    bool TryRefillLives();
    /// The same for watching an advertisement, a few times a day.
    bool IsRefillAdAvailable() const;
    void TryRefillLivesOnWatchAd();
    void ShowOutOfLivesPopup(std::function<void()> onClose);

    /// Both ask first: a level that has begun has cost a life.
    void ShowLeavePopup();
    void ShowRestartPopup();

    void Dispose() override { _subscriptions.clear(); }

protected:
    void Initialize() override;

private:
    void ShowGameOver();
    void RefillLives(Items exchange);

    Subscriptions _subscriptions;
};

class GameOverView : public BasePopupView {
public:
    Ref<ExtendedButton> _playOnButton, _playWatchAdButton, _giveUpButton;
    Ref<Label> _playOnAmountLabel;

    BOOST_DESCRIBE_CLASS(GameOverView, (BasePopupView),
                         (_playOnButton, _playWatchAdButton, _giveUpButton, _playOnAmountLabel), (), ())
};

class GameOverController : public BasePopupController<GameOverView> {
public:
    GameOverController() { DefaultAssetName = "GameOverPopup"; }

protected:
    void OnViewLoaded() override;
};

class OutOfLivesPopupView : public BasePopupView {
public:
    Ref<TimerTextLabel> _nextLifeTimer;
    Ref<ExtendedButton> _refillButton, _refillWatchAdButton, _homeButton;
    Ref<Label> _refillPriceLabel;

    BOOST_DESCRIBE_CLASS(OutOfLivesPopupView, (BasePopupView),
                         (_nextLifeTimer, _refillButton, _refillWatchAdButton, _homeButton,
                          _refillPriceLabel),
                         (), ())
};

class OutOfLivesPopupController : public BasePopupController<OutOfLivesPopupView> {
public:
    OutOfLivesPopupController() { DefaultAssetName = "OutOfLivesPopup"; }

protected:
    void OnViewLoaded() override;
};

class LeaveGameplayPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _closeBtn, _confirmButton;
    Ref<SceneObject> _heartIcon, _infiniteHeartIcon;

    BOOST_DESCRIBE_CLASS(LeaveGameplayPopupView, (BasePopupView),
                         (_closeBtn, _confirmButton, _heartIcon, _infiniteHeartIcon), (), ())
};

/// Asks before a level is given up, be it to leave or to begin it anew.
class LeaveGameplayPopupController : public BasePopupController<LeaveGameplayPopupView> {
public:
    LeaveGameplayPopupController(std::string assetName, std::function<void()> onConfirm)
        : _onConfirm(std::move(onConfirm)) {
        DefaultAssetName = std::move(assetName);
    }

protected:
    void OnViewLoaded() override;

private:
    const std::function<void()> _onConfirm;
};

}  // namespace vantrel

#pragma once

#include "engine/ui/image.h"
#include "framework/core/feature_resolver.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/timer_text_label.h"
#include "game/goods/milestones/progress_at_stake.h"
#include "game/ground/items/items.h"

namespace vantrel {

/// Lets the player choose after a loss: go on for coins, or give up, as long as there are lives.
class GameOverFeature : public BaseFeature {
public:
    int64_t ContinuePrice() const;
    /// False when the coins do not suffice.
    bool TryPlayOnPrice();
    /// The same for watching an advertisement, a few times in each level.
    bool IsWatchAdAvailable() const;
    void TryPlayOnWatchAd(std::function<void()> onPlayOn);
    /// After a bomb: with an undo of the player's, or for its price. False when the coins do not suffice.
    bool TryUndoBomb();
    /// Asks whether the level is to be given up. Whoever thinks better of it finds the same choice again.
    void AskToGiveUp();
    void AskToLeave();

    int64_t RefillPrice() const;
    bool TryRefillLives();
    /// The same for watching an advertisement, a few times a day.
    bool IsRefillAdAvailable() const;
    void TryRefillLivesOnWatchAd();
    void ShowOutOfLivesPopup(std::function<void()> onClose);

    /// Both ask first: a level that has begun has cost a life.
    void ShowLeavePopup();
    void ShowRestartPopup();

protected:
    void Initialize() override;

private:
    void ShowGameOver();
    bool HasLives() const;
    /// The level begins anew; without a life, the player hears how to get one first.
    void GiveUp(std::function<void()> onStay);
    void Restart();
    std::vector<LossWarning> WarningsOfLoss() const;
    void WarnBefore(const char* popup, std::function<void()> onConfirm, std::function<void()> onStay);
    /// The level may end while the player still thinks: then it has ended that way.
    std::function<void()> UnlessOver(std::function<void()> onConfirm) const;
    /// For nothing when it was paid with an advertisement.
    void RefillLives(int64_t price);
};

class GameOverView : public BasePopupView {
public:
    Ref<ExtendedButton> _playOnButton, _playWatchAdButton, _giveUpButton;
    Ref<ExtendedButton> _undoButton;  ///< after a bomb, in place of the first
    Ref<Label> _playOnAmountLabel, _undoPriceLabel;
    Ref<SceneObject> _undoPrice;  ///< not shown to whoever has one
    Ref<ExtendedText> _title, _question;
    Ref<SceneObject> _brokenHeart, _bomb;  ///< of which one shows

    BOOST_DESCRIBE_CLASS(GameOverView, (BasePopupView),
                         (_playOnButton, _playWatchAdButton, _giveUpButton, _undoButton, _playOnAmountLabel,
                          _undoPriceLabel, _undoPrice, _title, _question, _brokenHeart, _bomb),
                         (), ())
};

class GameOverController : public BasePopupController<GameOverView> {
public:
    GameOverController() { DefaultAssetName = "GameOverPopup"; }

protected:
    void OnViewLoaded() override;

private:
    void ShowBomb();
};

class OutOfLivesPopupView : public BasePopupView {
public:
    Ref<TimerTextLabel> _nextLifeTimer;
    Ref<ExtendedButton> _refillButton, _refillWatchAdButton;
    Ref<Label> _refillPriceLabel;
    Ref<SceneObject> _heart;

    BOOST_DESCRIBE_CLASS(OutOfLivesPopupView, (BasePopupView),
                         (_nextLifeTimer, _refillButton, _refillWatchAdButton, _refillPriceLabel, _heart), (),
                         ())
};

class OutOfLivesPopupController : public BasePopupController<OutOfLivesPopupView> {
public:
    OutOfLivesPopupController() { DefaultAssetName = "OutOfLivesPopup"; }

protected:
    void OnViewLoaded() override;

private:
    bool _isLeaving = false;
};

class LeaveGameplayPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _confirmButton;
    Ref<Image> _icon;
    Ref<Label> _text;

    BOOST_DESCRIBE_CLASS(LeaveGameplayPopupView, (BasePopupView), (_confirmButton, _icon, _text), (), ())
};

/// Asks before a level is given up, be it to leave or to begin it anew: once for each thing that would be
/// lost.
class LeaveGameplayPopupController : public BasePopupController<LeaveGameplayPopupView> {
public:
    LeaveGameplayPopupController(std::string assetName, std::vector<LossWarning> warnings,
                                 std::function<void()> onConfirm)
        : _warnings(std::move(warnings)), _onConfirm(std::move(onConfirm)) {
        DefaultAssetName = std::move(assetName);
    }

protected:
    void OnViewLoaded() override;

private:
    void ShowNextWarning();

    const std::vector<LossWarning> _warnings;
    size_t _shown = 0;
    const std::function<void()> _onConfirm;
};

}  // namespace vantrel

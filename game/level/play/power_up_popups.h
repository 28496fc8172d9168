#pragma once

#include "engine/ui/image.h"
#include "framework/popups/popup_controller.h"
#include "game/goods/rewards/reward_cards_view.h"
#include "game/level/play/power_ups_feature.h"

namespace vantrel {

class UnlockPowerUpPopupView : public BasePopupView {
public:
    void Show(const PowerUpUnlockData& data);

private:
    Ref<Label> _title, _message;
    Ref<Image> _icon;

    BOOST_DESCRIBE_CLASS(UnlockPowerUpPopupView, (BasePopupView), (), (), (_title, _message, _icon))
};

/// Says what a power-up does that the player can use from now on.
class UnlockPowerUpPopupController : public BasePopupController<UnlockPowerUpPopupView> {
public:
    explicit UnlockPowerUpPopupController(const PowerUpUnlockData& data) : _data(data) {
        DefaultAssetName = "UnlockPowerUpPopup";
    }

protected:
    void OnViewLoaded() override { View()->Show(_data); }

private:
    const PowerUpUnlockData& _data;
};

class BuyPowerUpPopupView : public UnlockPowerUpPopupView {
public:
    Ref<ExtendedButton> _buyButton;
    Ref<RewardCardsView> _powerupPackage;
    Ref<Label> _powerupPrice;

    BOOST_DESCRIBE_CLASS(BuyPowerUpPopupView, (UnlockPowerUpPopupView),
                         (_buyButton, _powerupPackage, _powerupPrice), (), ())
};

/// Sells some power-ups of one kind for coins.
class BuyPowerUpPopupController : public BasePopupController<BuyPowerUpPopupView> {
public:
    explicit BuyPowerUpPopupController(const PowerUpUnlockData& data) : _data(data) {
        DefaultAssetName = "BuyPowerUpPopup";
    }

protected:
    void OnViewLoaded() override;

private:
    const PowerUpUnlockData& _data;
};

}  // namespace vantrel

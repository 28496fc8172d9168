#pragma once

#include "engine/ui/image.h"
#include "framework/popups/popup_controller.h"
#include "game/goods/rewards/package_view_v2.h"
#include "game/level/play/power_ups_feature.h"

namespace vantrel {

class UnlockPowerUpView : public BasePopupView {
public:
    void Show(const PowerUpUnlockData& data);

private:
    Ref<Label> _titleText, _descriptionText;
    Ref<Image> _powerUpIcon;

    BOOST_DESCRIBE_CLASS(UnlockPowerUpView, (BasePopupView), (), (),
                         (_titleText, _descriptionText, _powerUpIcon))
};

/// Says what a power-up does that the player can use from now on.
class UnlockPowerUpController : public BasePopupController<UnlockPowerUpView> {
public:
    explicit UnlockPowerUpController(const PowerUpUnlockData& data) : _powerUpUnlockData(data) {
        DefaultAssetName = "UnlockPowerUpPopup";
    }

protected:
    void OnViewLoaded() override { View()->Show(_powerUpUnlockData); }

private:
    const PowerUpUnlockData& _powerUpUnlockData;
};

class BuyPowerUpView : public UnlockPowerUpView {
public:
    Ref<ExtendedButton> _okButton;
    Ref<PackageViewV2> _powerupPackage;
    Ref<Label> _powerupPrice;

    BOOST_DESCRIBE_CLASS(BuyPowerUpView, (UnlockPowerUpView), (_okButton, _powerupPackage, _powerupPrice), (),
                         ())
};

/// Sells some power-ups of one kind for coins.
class BuyPowerUpController : public BasePopupController<BuyPowerUpView> {
public:
    explicit BuyPowerUpController(const PowerUpUnlockData& data) : _powerUpUnlockData(data) {
        DefaultAssetName = "BuyPowerUpPopup";
    }

protected:
    void OnViewLoaded() override;

private:
    const PowerUpUnlockData& _powerUpUnlockData;
};

}  // namespace vantrel

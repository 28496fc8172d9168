#pragma once

#include "engine/ui/image.h"
#include "framework/core/feature_resolver.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "game/ground/items/items.h"

namespace vantrel {

/// Remembers which power-ups the player has been shown, and introduces new ones.
class PowerUpsFeature : public BaseFeature {
public:
    bool IsPowerUpUnlocked(ItemType kind) const;
    void SetPowerUpUnlocked(ItemType kind);
    void ShowUnlockPowerUpPopup(ItemType kind, std::function<void()> onClose);
};

class UnlockPowerUpPopupView : public BasePopupView {
public:
    Ref<Label> _title, _message;
    Ref<Image> _icon;

    BOOST_DESCRIBE_CLASS(UnlockPowerUpPopupView, (BasePopupView), (_title, _message, _icon), (), ())
};

class UnlockPowerUpPopupController : public BasePopupController<UnlockPowerUpPopupView> {
public:
    explicit UnlockPowerUpPopupController(ItemType kind) : _kind(kind) {
        DefaultAssetName = "UnlockPowerUpPopup";
        MayComeAgain = true;
    }

protected:
    void OnViewLoaded() override;

private:
    const ItemType _kind;
};

}  // namespace vantrel

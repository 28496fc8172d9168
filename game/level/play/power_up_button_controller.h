#pragma once

#include "framework/controllers/base_view_controller.h"
#include "game/goods/inventory/power_up_features.h"
#include "game/level/play/power_up_button_view.h"

namespace vantrel {

/// Sells and spends one kind of power-up in a level: the first use is free, then it costs one from the stock,
/// then coins. The first joker of a level that somebody does not have costs an advertisement instead.
class PowerUpButtonController : public BaseViewController<PowerUpButtonView> {
public:
    /// Raised when the player wants the power-up and could pay for it. Whoever serves them calls `Withdraw`
    /// once it is done.
    Event<> OnClick;
    /// Raised whenever `Price` may have changed, also when time in which it costs nothing runs out.
    Event<> OnPriceUpdated;

    ItemType Kind() const { return View()->_kind; }
    void Withdraw();
    /// The price of the next use: one of the player's own, else coins. Nothing for a free one.
    Items Price() const;
    /// Shows whether it would do anything just now.
    void ShowAvailable(bool isAvailable) { View()->SetAvailable(isAvailable && !_isLocked); }
    void PrepareView();

    bool IsLocked() const { return _isLocked; }
    /// Whether the player has come far enough, but has not been given it yet.
    bool CanBeUnlocked() const;
    /// Gives it to the player. Its next use is free.
    void GiveFreePowerup();
    bool IsFreeUse() const { return _isFreeUse; }

protected:
    void OnViewLoaded() override;

private:
    BasePowerUpFeature& Item() const;
    int GetUnlockLevel() const;
    void OnPowerUpClick();
    bool IsOfferedForAd() const;
    /// What the next use takes, the dearest last.
    enum class Cost { Nothing, Time, Own, Advertisement, Coins };
    Cost NextCost() const;
    void ShowFace();
    void TrackUse(const Items& price) const;

    Cost _lastCost = Cost::Nothing;  ///< at the last tap that counted
    bool _isLocked = true, _isFreeUse = false;
    bool _isInfinite = false;  ///< a moment longer than it is shown
    bool _isAdUsed = false;    ///< in this level
    double _lastTap = -1;      ///< in game time
};

}  // namespace vantrel

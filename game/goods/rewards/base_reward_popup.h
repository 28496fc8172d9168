#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

/// What all popups that hand over a reward have in common; see `BaseRewardPopupController`.
class RewardPopupCore : public PopupControllerCore {
protected:
    /// The reward that the player gets, doublings included.
    virtual Items Reward() const = 0;
    /// Pays the reward, in one save with the mark that it is paid.
    virtual std::function<void()> Payment() = 0;

    /// Whether it was doubled for those who have the pass, and is to be seen doubling.
    virtual bool IsDoubledByPass() const { return false; }
    /// The name under which an advertisement is shown that doubles it, none when there is no such offer.
    virtual std::string DoublingAd() const { return {}; }
    /// Doubles the reward after such an advertisement. That may end after this popup, so it knows only
    /// features.
    virtual std::function<void()> Doubling() const { return {}; }

    void OnViewLoaded() override;
    virtual void OnClaimClick();
    /// A touch beside it does nothing: the player would miss what they get, and the offer to double it.
    void OnClickedToClose() override {}
    void OnBackPressedInternal() override { OnClaimClick(); }
    /// Called when all of the reward has arrived.
    virtual void OnCurrencyAnimFinished() { PopupView()->Close(); }

    struct Parts {
        ExtendedButton* claim = nullptr;
        PackageViewV2* cards = nullptr;
        ExtendedButton* doubleIt = nullptr;  ///< some have none
        SceneObject* premiumSign = nullptr;  ///< says why it has doubled by itself
    };
    virtual Parts ViewParts() const = 0;

private:
    void OnClaimDoubleRewardClick();
    void CountUp();

    bool _isClaimed = false;
};

/// A popup that hands over a reward: it shows the reward, an advertisement may double it, and it flies to the
/// player. The view has a `_packageView` and a `_claimButton`, and perhaps a `_watchAdButton`.
template <class TView>
class BaseRewardPopupController : public OfView<RewardPopupCore, TView> {
public:
    const std::type_info& ViewType() const override { return typeid(TView); }

protected:
    /// The parts of the view, since some call them by other names.
    RewardPopupCore::Parts ViewParts() const override {
        const TView& view = *this->View();
        RewardPopupCore::Parts parts{.cards = view._packageView.Get()};
        if constexpr (requires { view._claimBtn; }) parts.claim = view._claimBtn.Get();
        if constexpr (requires { view._claimButton; }) parts.claim = view._claimButton.Get();
        if constexpr (requires { view._watchAdButton; }) parts.doubleIt = view._watchAdButton.Get();
        if constexpr (requires { view._claimDoubleRewardButton; })
            parts.doubleIt = view._claimDoubleRewardButton.Get();
        if constexpr (requires { view._premiumBoostGo; }) parts.premiumSign = view._premiumBoostGo.Get();
        return parts;
    }
};

}  // namespace vantrel

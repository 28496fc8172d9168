#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_label.h"

namespace vantrel {

class OfferPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _buyButton;
    Ref<Label> _priceText;

    BOOST_DESCRIBE_CLASS(OfferPopupView, (BasePopupView), (_buyButton, _priceText), (), ())
};

/// Shows one product with all that there is to say of it, and sells it.
class OfferPopupController : public BasePopupController<OfferPopupView> {
public:
    OfferPopupController(std::string productId, std::string view) : _productId(std::move(productId)) {
        DefaultAssetName = std::move(view);
    }

protected:
    void OnPostLoadAssets(Done callback) override;
    void OnViewLoaded() override;

private:
    void Buy();

    const std::string _productId;
};

/// The lobby's sign for time without advertisements: how long it lasts, and the way to more of it.
class NoAdsLobbyButton : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<TimerTextLabel> _cooldownTimer;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(NoAdsLobbyButton, (BaseView), (_button, _cooldownTimer), (), ())
};

class NoAdsLobbyButtonController : public BaseViewController<NoAdsLobbyButton> {
protected:
    void OnViewLoaded() override;
    void InitializeAutoInTransition() override {}

private:
    void UpdateState();
};

}  // namespace vantrel

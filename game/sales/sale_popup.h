/*
 * Declares the popup that sells one sale's package and the lobby button that leads to the sales.
 * In both pairs the view holds the scene references and the controller does the work once the view
 * is loaded.
 */
#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/timer_text_label.h"
#include "game/rewards/reward_cards_view.h"

namespace vantrel {

class BaseSaleFeature;

class SalePopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _buyButton, _closeButton;
    Ref<Label> _priceText;
    Ref<RewardCardsView> _package;
    Ref<TimerTextLabel> _timer;
    Ref<ExtendedText> _limitText;

    // Names the members for reflection; a Ref added above belongs in this list too.
    BOOST_DESCRIBE_CLASS(SalePopupView, (BasePopupView),
                         (_buyButton, _closeButton, _priceText, _package, _timer, _limitText), (), ())
};

/// Shows what is on sale, and goes when the sale is over.
class SalePopupController : public BasePopupController<SalePopupView> {
public:
    explicit SalePopupController(BaseSaleFeature& sale);

protected:
    void OnPostLoadAssets(Done callback) override;
    void OnViewLoaded() override;

private:
    void Buy();

    // Held by reference and not owned, so the sale has to outlive its popup.
    BaseSaleFeature& _sale;
};

/// The way to all sales that run, and how long the first one does.
class SalesLobbyButtonView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<TimerTextLabel> _timerText;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(SalesLobbyButtonView, (BaseView), (_button, _timerText), (), ())
};

class SalesLobbyButtonController : public BaseViewController<SalesLobbyButtonView> {
protected:
    void OnViewLoaded() override;
    // Left empty on purpose, so that the base's automatic entrance is not set up for this button.
    void InitializeAutoInTransition() override {}

private:
    void UpdateState();
};

}  // namespace vantrel

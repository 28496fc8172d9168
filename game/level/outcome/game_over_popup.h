#pragma once

#include "engine/ui/image.h"
#include "framework/controllers/sub_controller.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

/// The ways on from a lost level: a button with the price, and one for an advertisement. It lies in every
/// popup that comes before the end of such a level. The zen zone has no way on, but an advertisement keeps
/// the life. Whoever wants to leave is offered no advertisement.
class ContinueOfferView : public BaseView {
public:
    Ref<ExtendedButton> _playOnButton, _playWatchAdButton;
    Ref<ExtendedText> _playOnText, _playWatchAdText;
    Ref<Image> _priceIcon;
    Ref<Label> _playOnAmountLabel;
    bool _hasAd = true;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(ContinueOfferView, (BaseView),
                         (_playOnButton, _playWatchAdButton, _playOnText, _playWatchAdText, _priceIcon,
                          _playOnAmountLabel, _hasAd),
                         (), ())
};

class ContinueOfferController : public SubController<ContinueOfferView> {
public:
    /// Raised when the price is paid and the level goes on.
    Event<> OnPlayOn;

protected:
    void OnViewLoaded() override;

private:
    void OfferNewBeginning();
    void FollowPrice();
    void ShowPrice();

    Subscription _priceUpdates;
};

class GameOverView : public BasePopupView {
public:
    Ref<ExtendedButton> _giveUpButton, _zenZoneHomeButton;
    Ref<ExtendedText> _title, _question;
    Ref<SceneObject> _brokenHeart, _tileExplodedGraphic;                         ///< of which one shows
    Ref<SceneObject> _reastartInfiniteLivesIcon, _zenZoneHomeInfiniteLivesIcon;  ///< when no life is lost

    BOOST_DESCRIBE_CLASS(GameOverView, (BasePopupView),
                         (_giveUpButton, _zenZoneHomeButton, _title, _question, _brokenHeart,
                          _tileExplodedGraphic, _reastartInfiniteLivesIcon, _zenZoneHomeInfiniteLivesIcon),
                         (), ())
};

/// Tells that the level is lost, and lets the player choose: go on, or give up.
class GameOverController : public BasePopupController<GameOverView> {
public:
    GameOverController() { DefaultAssetName = "GameOverPopup"; }

    /// Called when the popup has closed.
    std::function<void()> OnGiveUp, OnLeave;
    /// Whether the next try costs no life, as the player is told now.
    bool IsNextTryFree = false;

protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel

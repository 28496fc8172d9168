#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "game/goods/rewards/reward_cards_view.h"

namespace vantrel {

class GiftTileClaimPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _watchAdButton;
    Ref<RewardCardsView> _packageView;

    BOOST_DESCRIBE_CLASS(GiftTileClaimPopupView, (BasePopupView), (_watchAdButton, _packageView), (), ())
};

/// The gift is open. Whichever way it closes, its content is paid.
class GiftTileClaimPopupController : public BasePopupController<GiftTileClaimPopupView> {
public:
    GiftTileClaimPopupController(int startMoves, Items items)
        : _items(std::move(items)), _startMoves(startMoves) {
        DefaultAssetName = "GiftTileClaimPopup";
    }

protected:
    void OnViewLoaded() override;
    void OnPreClose() override;

private:
    bool IsAdAvailable() const;
    void WatchAndDouble();

    Items _items;
    const int _startMoves;
    bool _watchAd = false;
};

class GiftTileRefillPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _watchAdButton;

    BOOST_DESCRIBE_CLASS(GiftTileRefillPopupView, (BasePopupView), (_watchAdButton), (), ())
};

/// The moves for a gift are used up. Whoever watches a film gets all of them again.
class GiftTileRefillPopupController : public BasePopupController<GiftTileRefillPopupView> {
public:
    explicit GiftTileRefillPopupController(std::function<void(bool)> onAnswer) {
        DefaultAssetName = "GiftTileRefillPopup";
        Closed = [this, onAnswer = std::move(onAnswer)] { onAnswer(_adWatched); };
    }

protected:
    void OnViewLoaded() override;

private:
    bool _adWatched = false;
};

}  // namespace vantrel

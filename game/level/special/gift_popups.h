#pragma once

#include "game/goods/rewards/base_reward_popup.h"

namespace vantrel {

class GiftTileClaimPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _claimButton, _watchAdButton;
    Ref<PackageViewV2> _packageView;

    BOOST_DESCRIBE_CLASS(GiftTileClaimPopupView, (BasePopupView),
                         (_claimButton, _watchAdButton, _packageView), (), ())
};

/// Hands over what is in a gift. It is paid whichever way the popup closes.
class GiftTileClaimPopupController : public BaseRewardPopupController<GiftTileClaimPopupView> {
public:
    GiftTileClaimPopupController(int startMoves, Items items)
        : _items(std::move(items)), _startMoves(startMoves) {
        DefaultAssetName = "GiftTileClaimPopup";
    }

protected:
    Items Reward() const override;
    std::function<void()> Payment() override;
    std::string DoublingAd() const override;
    std::function<void()> Doubling() const override;
    void OnPreClose() override;

private:
    const Items _items;
    const int _startMoves;
    const std::shared_ptr<bool> _watchAd = std::make_shared<bool>(false);
};

class GiftTileRefillPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _watchAdButton;

    BOOST_DESCRIBE_CLASS(GiftTileRefillPopupView, (BasePopupView), (_watchAdButton), (), ())
};

/// Offers a second chance at a gift when the moves for it are used up: whoever watches an advertisement gets
/// all of them again.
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

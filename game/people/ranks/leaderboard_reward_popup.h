#pragma once

#include "framework/ui/localized_text.h"
#include "game/goods/rewards/base_reward_popup.h"

namespace vantrel {

class LeaderboardRewardPopup : public BasePopupView {
public:
    Ref<ExtendedText> _placeText;
    Ref<RewardCardsView> _packageView;
    Ref<ExtendedButton> _claimButton;

    BOOST_DESCRIBE_CLASS(LeaderboardRewardPopup, (BasePopupView), (_placeText, _packageView, _claimButton),
                         (), ())
};

/// Tells the player's place in a week that is over, and hands over the prize.
class LeaderboardRewardController : public BaseRewardPopupController<LeaderboardRewardPopup> {
public:
    explicit LeaderboardRewardController(int position) : _position(position) {
        DefaultAssetName = "LeaderboardRewardPopup";
    }

protected:
    Items Reward() const override;
    std::function<void()> Payment() override;
    void OnViewLoaded() override;

private:
    const int _position;
};

}  // namespace vantrel

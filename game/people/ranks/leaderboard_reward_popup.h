#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/reward_cards_view.h"

namespace vantrel {

class LeaderboardRewardPopup : public BasePopupView {
public:
    Ref<ExtendedText> _placeText;
    Ref<RewardCardsView> _packageView;
    Ref<ExtendedButton> _claimButton;

    BOOST_DESCRIBE_CLASS(LeaderboardRewardPopup, (BasePopupView), (_placeText, _packageView, _claimButton),
                         (), ())
};

/// A week is over.
class LeaderboardRewardController : public BasePopupController<LeaderboardRewardPopup> {
public:
    explicit LeaderboardRewardController(int position) : _position(position) {
        DefaultAssetName = "LeaderboardRewardPopup";
    }

protected:
    void OnViewLoaded() override;

private:
    const int _position;
};

}  // namespace vantrel

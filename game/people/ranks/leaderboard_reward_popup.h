#pragma once

#include "framework/ui/localized_text.h"
#include "game/goods/rewards/base_reward_popup.h"
#include "game/people/ranks/leaderboard_score_view.h"

namespace vantrel {

class LeaderboardRewardPopup : public BasePopupView {
public:
    Ref<ExtendedText> _placeText;
    Ref<RewardCardsView> _packageView;
    Ref<ExtendedButton> _claimButton;
    Ref<SceneObject> _tryAgainGroup;              ///< without a prize
    Ref<LeaderboardScoreView> _playerResultView;  ///< copied for each result

    BOOST_DESCRIBE_CLASS(LeaderboardRewardPopup, (BasePopupView),
                         (_placeText, _packageView, _claimButton, _tryAgainGroup, _playerResultView), (), ())
};

/// Tells the player's place in a week that is over, and hands over the prize.
class LeaderboardRewardController : public BaseRewardPopupController<LeaderboardRewardPopup> {
public:
    LeaderboardRewardController() { DefaultAssetName = "LeaderboardRewardPopup"; }

protected:
    Items Reward() const override { return _reward; }
    std::function<void()> Payment() override;
    void OnViewLoaded() override;
    void OnClaimClick() override;

private:
    Items _reward;
};

}  // namespace vantrel

#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/reward_cards_view.h"
#include "game/people/ranks/leaderboard_score_view.h"

namespace vantrel {

class SamuraiBlitzRewardView : public BasePopupView {
public:
    Ref<ExtendedText> _positionLabel;
    Ref<LeaderboardScoreView> _playerResultView;  ///< copied for each result
    Ref<SceneObject> _yourRewardLabel, _noRewardSamurai;
    Ref<RewardCardsView> _rewardsView;
    Ref<ExtendedButton> _claimButton, _finishButton;  ///< with a prize, and without one

    BOOST_DESCRIBE_CLASS(SamuraiBlitzRewardView, (BasePopupView),
                         (_positionLabel, _playerResultView, _yourRewardLabel, _noRewardSamurai, _rewardsView,
                          _claimButton, _finishButton),
                         (), ())
};

/// Shows who was fastest in a race that is over, and hands over what the player's place brings.
class SamuraiBlitzRewardController : public BasePopupController<SamuraiBlitzRewardView> {
public:
    SamuraiBlitzRewardController() { DefaultAssetName = "SamuraiBlitzRewardPopup"; }

protected:
    void OnViewLoaded() override;

private:
    void Claim();

    Items _reward;
    bool _isClosing = false;
};

}  // namespace vantrel

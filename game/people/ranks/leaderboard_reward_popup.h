#pragma once

#include "framework/ui/localized_text.h"
#include "game/people/ranks/contest_reward_popup.h"
#include "game/people/ranks/leaderboard_feature.h"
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

/// A week is over.
class LeaderboardRewardController
    : public ContestRewardController<LeaderboardRewardPopup, LeaderboardFeature,
                                     InterstitialPlacement::RewardWeeklyLeaderboard> {
public:
    explicit LeaderboardRewardController(ContestEnd end) : ContestRewardController(std::move(end)) {
        DefaultAssetName = "LeaderboardRewardPopup";
    }

protected:
    void ShowEnd(const ContestEnd& end) override;
};

}  // namespace vantrel

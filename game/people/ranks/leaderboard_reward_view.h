#pragma once

#include "framework/ui/localized_text.h"
#include "game/people/ranks/contest_reward_popup.h"
#include "game/people/ranks/leaderboard_feature.h"
#include "game/people/ranks/leaderboard_score_view.h"

namespace vantrel {

class LeaderboardRewardView : public BasePopupView {
public:
    Ref<ExtendedText> _positionLabel;
    Ref<PackageViewV2> _packageView;
    Ref<ExtendedButton> _claimButton;
    Ref<SceneObject> _tryAgainGroup;              ///< without a prize
    Ref<LeaderboardScoreView> _playerResultView;  ///< copied for each result

    BOOST_DESCRIBE_CLASS(LeaderboardRewardView, (BasePopupView),
                         (_positionLabel, _packageView, _claimButton, _tryAgainGroup, _playerResultView), (),
                         ())
};

/// Shows the end of a week's contest.
class LeaderboardRewardController
    : public ContestRewardController<LeaderboardRewardView, LeaderboardFeature,
                                     InterstitialPlacement::RewardWeeklyLeaderboard> {
public:
    explicit LeaderboardRewardController(ContestEnd end) : ContestRewardController(std::move(end)) {
        DefaultAssetName = "LeaderboardRewardPopup";
    }

protected:
    void ShowEnd(const ContestEnd& end) override;
};

}  // namespace vantrel

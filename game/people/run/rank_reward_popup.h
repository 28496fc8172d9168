#pragma once

#include "framework/ui/localized_text.h"
#include "game/people/ranks/contest_reward_popup.h"
#include "game/people/ranks/leaderboard_score_view.h"
#include "game/people/run/leaderboard_samurai_blitz_feature.h"

namespace vantrel {

class SamuraiBlitzRewardView : public BasePopupView {
public:
    Ref<ExtendedText> _positionLabel;
    Ref<LeaderboardScoreView> _playerResultView;  ///< copied for each result
    Ref<SceneObject> _yourRewardLabel, _noRewardSamurai;
    Ref<PackageViewV2> _packageView;
    Ref<ExtendedButton> _claimButton, _finishButton;  ///< with a prize, and without one

    BOOST_DESCRIBE_CLASS(SamuraiBlitzRewardView, (BasePopupView),
                         (_positionLabel, _playerResultView, _yourRewardLabel, _noRewardSamurai, _packageView,
                          _claimButton, _finishButton),
                         (), ())
};

/// Shows the end of a race.
class SamuraiBlitzRewardController
    : public ContestRewardController<SamuraiBlitzRewardView, LeaderboardSamuraiBlitzFeature,
                                     InterstitialPlacement::RewardSamuraiBlitz> {
public:
    explicit SamuraiBlitzRewardController(ContestEnd end) : ContestRewardController(std::move(end)) {
        DefaultAssetName = "SamuraiBlitzRewardPopup";
    }

protected:
    void ShowEnd(const ContestEnd& end) override;
    Parts ViewParts() const override;
};

}  // namespace vantrel

#pragma once

#include <functional>
#include <memory>

#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/occasions/milestone_progress.h"
#include "game/level/outcome/summary_records.h"

namespace vantrel {

class EndGameSummaryController;

struct LevelCompleteFeatureConfig : BaseFeatureConfig {
    int GoHomeFromLevel = 6;  ///< winning it leads to the lobby, the earlier ones lead on
};
BOOST_DESCRIBE_STRUCT(LevelCompleteFeatureConfig, (BaseFeatureConfig), (GoHomeFromLevel))

/// Leads on from a won level: the summary, the reward, and the way on or home.
class LevelCompleteFeature : public BaseFeature, public ILevelForAds {
public:
    /// The events whose next reward a summary may show.
    std::vector<IMilestoneProgress*> Milestones() const { return Features()->All<IMilestoneProgress>(); }

    /// Loads what the summary says; a step of the sign-in.
    void FetchEGSData(Done onComplete);
    const vantrel::EndGameSummaryConfig& EndGameSummaryConfig() const { return _endGameSummaryConfig; }

    /// The level whose win leads to the lobby for the first time.
    int GoHomeLevel() const;
    bool GoHomeAfterLevelComplete() const;
    vantrel::LevelForAds LevelForAds() const override;
    /// Pays what the player has earned and not got yet. A reward is paid once, whatever happens in between.
    void DepositLevelCompleteReward();
    /// Leads to the next level, or home.
    void Continue(bool isSummarySkipped);
    /// Leads home. The summary comes along, so that its reward can fly to the lobby's own counters.
    void GoHomeWithSummary(bool isSummarySkipped);
    /// Whether the player is on that way, on which the lobby lets open popups be.
    bool AllowPopupsTransitionToLobby() const { return _isOnWayHome; }
    /// Hands over, in the lobby, the reward of the summary that has come along, if any, and closes it.
    void GrantLevelRewards(std::function<void()> onComplete);

protected:
    void Initialize() override;

private:
    vantrel::EndGameSummaryConfig _endGameSummaryConfig;
    std::weak_ptr<EndGameSummaryController> _endGameSummaryController;  ///< the last one
    bool _isOnWayHome = false;
};

}  // namespace vantrel

#pragma once

#include <string_view>
#include <vector>

#include "game/content/progression_content.h"
#include "game/milestones/milestone_progress.h"

namespace vantrel {

/// The name under which the server's settings know a feature. Others give `None`.
FeatureType TargetPriorityToFeatureType(std::string_view name);

/// The event that the summaries stay with.
struct StickyMilestoneData {
    int noUpdatesCounter = 0;  ///< summaries in a row in which it got no further
    FeatureType lastStickyMilestoneFeature = FeatureType::None;
};
BOOST_DESCRIBE_STRUCT(StickyMilestoneData, (), (noUpdatesCounter, lastStickyMilestoneFeature))

/// The event whose next reward a summary shows: the one that the last summaries have shown, or else the first
/// by the server's order that the level has brought forward, or else just the first. `sticky` is brought up
/// to date. Without any event the target is 0.
MilestoneProgressData ChooseMilestone(const std::vector<IMilestoneProgress*>& events,
                                      const EndGameSummaryNextRewardData& settings,
                                      StickyMilestoneData& sticky);

}  // namespace vantrel

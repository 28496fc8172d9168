#pragma once

#include <string_view>
#include <vector>

#include "game/goods/occasions/milestone_progress.h"
#include "game/level/outcome/summary_records.h"

namespace vantrel {

/// The feature that the server's settings call so; `None` for any other name.
FeatureType TargetPriorityToFeatureType(std::string_view name);

/// The event whose progress the summaries keep showing.
struct StickyMilestoneData {
    int noUpdatesCounter = 0;  ///< summaries in a row in which it got no further
    FeatureType lastStickyMilestoneFeature = FeatureType::None;
};
BOOST_DESCRIBE_STRUCT(StickyMilestoneData, (), (noUpdatesCounter, lastStickyMilestoneFeature))

/// Chooses the event whose next reward a summary shows: the one that the last summaries have shown, or else
/// the first by the server's order that the level has brought forward, or else just the first. `sticky` is
/// brought up to date. Without any event the target is 0.
MilestoneProgressData ChooseMilestone(const std::vector<IMilestoneProgress*>& events,
                                      const EndGameSummaryNextRewardData& settings,
                                      StickyMilestoneData& sticky);

/// What a level has added to one more event, for those that collect several things at a time. The target is 0
/// when it has added nothing, or when that event is the one shown anyway.
MilestoneProgressData FindFurtherProgress(const std::vector<IMilestoneProgress*>& events, FeatureType feature,
                                          FeatureType shown);

}  // namespace vantrel

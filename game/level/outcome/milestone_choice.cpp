#include "game/level/outcome/milestone_choice.h"

namespace vantrel {

namespace {

std::optional<MilestoneProgressData> ProgressOf(const std::vector<IMilestoneProgress*>& events,
                                                FeatureType feature) {
    for (const IMilestoneProgress* event : events) {
        if (feature == FeatureType::None || event->MilestoneFeature() != feature) continue;
        if (auto progress = event->TryGetMilestoneProgress()) {
            progress->Feature = feature;
            return progress;
        }
    }
    return {};
}

}  // namespace

FeatureType TargetPriorityToFeatureType(std::string_view name) {
    if (name == "yinYang") return FeatureType::YinYangFeature;
    if (name == "waterTileQuest") return FeatureType::MetaQuestFeature;
    if (name == "theCollector") return FeatureType::TheCollectorFeature;
    return FeatureType::None;
}

MilestoneProgressData ChooseMilestone(const std::vector<IMilestoneProgress*>& events,
                                      const EndGameSummaryNextRewardData& settings,
                                      StickyMilestoneData& sticky) {
    if (const auto progress = ProgressOf(events, sticky.lastStickyMilestoneFeature)) {
        const int patience = settings.levelsWithNoProgressForTargetSwitch;
        sticky.noUpdatesCounter = progress->Update != 0 ? 0 : sticky.noUpdatesCounter + 1;
        if (patience > 0 && sticky.noUpdatesCounter >= patience) sticky = {};
        return *progress;
    }
    std::optional<MilestoneProgressData> first;
    for (const std::string& name : settings.targetPriority) {
        const FeatureType feature = TargetPriorityToFeatureType(name);
        const auto progress = ProgressOf(events, feature);
        if (!progress) continue;
        if (progress->Update != 0) {
            sticky = {0, feature};
            return *progress;
        }
        if (!first) first = progress;
    }
    return first.value_or(MilestoneProgressData());
}

MilestoneProgressData FindFurtherProgress(const std::vector<IMilestoneProgress*>& events, FeatureType feature,
                                          FeatureType shown) {
    const auto progress = feature == shown ? std::nullopt : ProgressOf(events, feature);
    return progress && progress->Update > 0 ? *progress : MilestoneProgressData();
}

}  // namespace vantrel

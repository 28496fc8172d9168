#include "game/level/outcome/egs_milestone_progress.h"

#include "engine/bundles/asset_source.h"
#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "game/goods/rewards/reward_picture.h"
#include "game/level/outcome/level_complete_feature.h"
#include "game/level/outcome/milestone_choice.h"
#include "game/player/content/game_content_feature.h"

namespace vantrel {

namespace {

constexpr char StickyMilestoneKey[] = "StikyMilestoneFeature";

}  // namespace

BaseController* EGSMilestoneProgressView::CreateController(BaseController& parent) {
    return &parent.CreateOver<EGSMilestoneProgressController>(*this);
}

bool EGSMilestoneProgressController::Prepare() {
    const auto* settings = GetFeature<GameContentFeature>()->Settings(&SummarySettings::endGameSummary);
    if (!settings) return false;
    if (View()->_feature == FeatureType::None) {
        _milestone = ChooseFirst(settings->nextReward);
    } else {
        const auto* first = Parent()->Container().GetChild<EGSMilestoneProgressController>();
        _milestone = FindFurtherProgress(GetFeature<LevelCompleteFeature>()->Milestones(), View()->_feature,
                                         first->_milestone.Feature);
    }
    if (!settings->nextReward.active || _milestone.Target == 0) return false;
    AssetSource& assets = *View()->Engine().assets;
    View()->_featureIcon->SetSprite(assets.FindSprite(_milestone.Icon));
    View()->_rewardIcon->SetSprite(assets.FindSprite(PictureOf(_milestone.Reward)));
    View()->Initialize(_milestone.Current, _milestone.Target, _milestone.Update,
                       static_cast<float>(settings->nextReward.animationThresholdInPercent) / 100);
    return true;
}

MilestoneProgressData EGSMilestoneProgressController::ChooseFirst(
    const EndGameSummaryNextRewardData& settings) {
    Preferences& preferences = *View()->Engine().preferences;
    StickyMilestoneData sticky;
    FromSaved(preferences.GetText(StickyMilestoneKey), sticky);
    const MilestoneProgressData chosen =
        ChooseMilestone(GetFeature<LevelCompleteFeature>()->Milestones(), settings, sticky);
    // A milestone that is reached makes room for others.
    if (chosen.Update != 0 && chosen.Current + chosen.Update >= chosen.Target) sticky = {};
    if (sticky.lastStickyMilestoneFeature == FeatureType::None) {
        preferences.Delete(StickyMilestoneKey);
    } else {
        preferences.SetText(StickyMilestoneKey, ToJson(sticky));
    }
    return chosen;
}

void EGSMilestoneProgressController::PlayAnimation(Done onComplete) {
    if (_milestone.Update == 0) return Report(onComplete);
    View()->PlayProgressAnimation([onComplete] { Report(onComplete); });
}

}  // namespace vantrel

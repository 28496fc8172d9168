#include "game/level/outcome/egs_next_progress.h"

#include <algorithm>

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/ui/localized_text.h"
#include "game/level/outcome/level_processor_feature.h"
#include "game/level/outcome/summary_records.h"
#include "game/level/progress/level_feature.h"
#include "game/level/special/ftue_feature.h"
#include "game/level/special/tile_pictures.h"
#include "game/player/content/game_content_feature.h"

namespace vantrel {

BaseController* EGSNextMechanicView::CreateController(BaseController& parent) {
    return &parent.CreateOver<EGSNextMechanicController>(*this);
}

bool EGSNextMechanicController::Prepare() {
    const auto* settings = GetFeature<GameContentFeature>()->Settings(&SummarySettings::endGameSummary);
    const auto* levels = GetFeature<LevelProcessorFeature>();
    const LevelOutlook& outlook = levels->OutlookBeforeWin();
    const int level = GetFeature<LevelFeature>()->CurrentLevel();
    // Somebody else may have come further on this device.
    const int start = std::min(levels->LastUnlockedMechanicLevel(), level - 1);
    if (!settings || !settings->nextMechanic.active || settings->nextMechanic.unlockLevel >= level ||
        outlook.NextNewMechanicLevel < level)
        return false;
    SceneObject& picture = *View()->_picture;
    TilePictures(picture).Show(picture, outlook.NextNewMechanicType);
    const int target = outlook.NextNewMechanicLevel - start;
    const int near = std::max(target - settings->nextMechanic.animationThresholdInLevel, 0);
    View()->Initialize(level - 1 - start, target, 1, static_cast<float>(near) / static_cast<float>(target));
    return true;
}

void EGSNextMechanicController::PlayAnimation(Done onComplete) {
    View()->PlayProgressAnimation(
        WhileAlive([this, onComplete] { ShowNewMechanicsPopup([onComplete] { Report(onComplete); }); }));
}

void EGSNextMechanicController::PlayAnimationInstantly() {
    View()->PlayProgressInstantly();
    ShowNewMechanicsPopup({});
}

void EGSNextMechanicController::ShowNewMechanicsPopup(std::function<void()> onClosed) {
    const LevelOutlook& outlook = GetFeature<LevelProcessorFeature>()->OutlookBeforeWin();
    const bool isShown =
        outlook.NextNewMechanicLevel == GetFeature<LevelFeature>()->CurrentLevel() &&
        GetFeature<FTUEFeature>()->TryShowUnlockMechanicsPopup(
            outlook.NextNewMechanicType, PopupDisplayMode::OnTopShowPrevious, onClosed, &View()->Object());
    if (isShown) {
        GetFeature<LevelProcessorFeature>()->SetLastUnlockedMechanicLevel(outlook.NextNewMechanicLevel);
    } else if (onClosed) {
        onClosed();
    }
}

BaseController* UnlockFeatureProgressView::CreateController(BaseController& parent) {
    return &parent.CreateOver<UnlockFeatureProgressController>(*this);
}

std::string UnlockFeatureProgressView::TextOf(int level, int unlockLevel) const {
    const int left = unlockLevel - level;
    if (left <= 0) return Localized("New feature!");
    return Localized(left == 1 ? "New feature in {0} level" : "New feature in {0} levels",
                     {std::to_string(left)});
}

bool UnlockFeatureProgressController::Prepare() {
    const LevelOutlook& outlook = GetFeature<LevelProcessorFeature>()->OutlookBeforeWin();
    const int level = GetFeature<LevelFeature>()->CurrentLevel();
    if (outlook.NextFeatureLevel < level) return false;
    View()->_featureIcon->SetSprite(View()->Engine().assets->FindSprite(outlook.NextFeatureIcon));
    View()->Initialize(level - 1, outlook.NextFeatureLevel, 1, 0);
    return true;
}

void UnlockFeatureProgressController::PlayAnimation(Done onComplete) {
    View()->PlayProgressAnimation([onComplete] { Report(onComplete); });
}

}  // namespace vantrel

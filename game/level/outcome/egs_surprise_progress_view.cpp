#include "game/level/outcome/egs_surprise_progress_view.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/level/outcome/level_processor_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/player/content/game_content_feature.h"

namespace vantrel {

std::optional<int> StampedBefore(int wonLevel, int nextGiftLevel, int slots,
                                 const EndGameSummaryNextSurpriseData& settings) {
    const int levelsToGift = nextGiftLevel - wonLevel;
    const bool isShown = settings.active && levelsToGift > 0 && levelsToGift <= slots &&
                         levelsToGift <= settings.displayThresholdInLevel;
    return isShown ? std::optional(slots - levelsToGift) : std::nullopt;
}

BaseController* EGSSurpriseProgressView::CreateController(BaseController& parent) {
    return &parent.CreateOver<EGSSurpriseProgressController>(*this);
}

bool EGSSurpriseProgressController::Prepare() {
    const auto* settings = GetFeature<GameContentFeature>()->Settings(&SummarySettings::endGameSummary);
    if (!settings) return false;
    const auto& stamps = View()->_items;
    const int wonLevel = GetFeature<LevelFeature>()->CurrentLevel() - 1;
    const int giftLevel = GetFeature<LevelProcessorFeature>()->OutlookBeforeWin().NextGiftLevel;
    const auto stamped =
        StampedBefore(wonLevel, giftLevel, static_cast<int>(stamps.size()), settings->nextSurpriseSurprise);
    if (!stamped) return false;
    const auto next = static_cast<size_t>(*stamped);
    for (size_t i = 0; i < stamps.size(); ++i) stamps[i]->SetActive(i < next);
    _stamp = stamps[next].Get();
    const bool isNear = giftLevel - wonLevel <= settings->nextSurpriseSurprise.animationThresholdInLevel;
    const bool isLast = next + 1 == stamps.size();
    if (isNear && !isLast) View()->_giftIcon->Play("Wobble");
    return true;
}

void EGSSurpriseProgressController::PlayAnimation(Done onComplete) {
    _stamp->SetActive(true);
    _stamp->SetLocalScale(View()->_stampStartSize);
    const auto landing = View()->Engine().tweens->Scale(*_stamp, 1, View()->_stampAnimSpeed);
    landing->SetEase(Ease::InCubic)->OnComplete([onComplete] {
        PlaySound("sfx_tile_board");
        Vibrate(VibrationTarget::EndGameSummaryStandard);
        Report(onComplete);
    });
}

void EGSSurpriseProgressController::PlayAnimationInstantly() {
    View()->Engine().tweens->KillTarget(*_stamp);
    _stamp->SetActive(true);
    _stamp->SetLocalScale(1);
}

}  // namespace vantrel

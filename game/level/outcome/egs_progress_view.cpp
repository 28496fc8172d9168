#include "game/level/outcome/egs_progress_view.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "engine/text/label.h"
#include "framework/platform/feedback.h"
#include "game/level/outcome/level_complete_feature.h"
#include "game/level/outcome/level_processor_feature.h"
#include "game/level/outcome/milestone_choice.h"
#include "game/level/progress/level_feature.h"
#include "game/level/special/ftue_feature.h"
#include "game/player/content/game_content_feature.h"

namespace vantrel {

namespace {

constexpr float FillDelay = 0.15f, FillTime = 0.5f, CheckTime = 0.2f;
constexpr char StickyMilestoneKey[] = "StikyMilestoneFeature";

}  // namespace

float BarFillAmount(int progress, int target) {
    constexpr float half = 0.5f, almostFull = 0.865f;
    if (progress <= 0) return 0;
    if (progress >= target) return 1;
    const float share = static_cast<float>(progress) / static_cast<float>(target);
    return share <= half ? share : Lerp(half, almostFull, (share - half) / half);
}

void EGSProgressView::Initialize(int progress, int target, int update, float nearCompletion) {
    _target = target;
    _end = std::clamp(progress + update, progress, std::max(progress, target));
    _nearCompletion = nearCompletion;
    _checkMark->SetActive(false);
    _progressBar->SetFillAmount(BarFillAmount(progress, target));
    Show(progress);
}

void EGSProgressView::Show(int progress) {
    _progress = progress;
    _progressText->SetText(std::to_string(progress) + " / " + std::to_string(_target));
    // Not for what this level reaches: it has no time to.
    const bool isNear = _nearCompletion > 0 && _end < _target &&
                        static_cast<float>(progress) >= _nearCompletion * static_cast<float>(_target);
    if (isNear && !_goal->IsPlaying()) _goal->Play("Wobble");
}

void EGSProgressView::PlayProgressAnimation(std::function<void()> onComplete) {
    Tweens& tweens = *Engine().tweens;
    const bool isReached = _end >= _target;
    PlaySound(isReached ? "sfx_unlock" : "sfx_star");
    tweens
        .To(
            this, [this] { return _progressBar->FillAmount(); },
            [this](float amount) { _progressBar->SetFillAmount(amount); }, BarFillAmount(_end, _target),
            FillTime)
        ->SetDelay(FillDelay);
    tweens
        .To(
            this, [this] { return _progress; },
            [this](int progress) {
                if (progress == _progress) return;
                Vibrate(VibrationTarget::EndGameSummaryMild);
                Show(progress);
            },
            _end, FillTime)
        ->SetDelay(FillDelay)
        ->OnComplete([this, onComplete] {
            Complete();
            if (_checkMark->IsActive()) {
                _checkMark->SetLocalScale(0);
                Engine().tweens->Scale(*_checkMark, 1, CheckTime)->SetEase(Ease::OutBack);
            }
            onComplete();
        });
}

void EGSProgressView::PlayProgressInstantly() {
    if (_isAnimationCompleted) return;
    Engine().tweens->KillTarget(*this);
    Complete();
}

void EGSProgressView::Complete() {
    _isAnimationCompleted = true;
    _progressBar->SetFillAmount(BarFillAmount(_end, _target));
    Show(_end);
    if (_end < _target) return;
    _progressBar->SetSprite(Engine().assets->FindSprite("bar_fill_green"));
    _checkMark->SetActive(true);
}

BaseController* EGSMilestoneProgressView::CreateController(BaseController& parent) {
    return &parent.CreateOver<EGSMilestoneProgressController>(*this);
}

bool EGSMilestoneProgressController::Prepare() {
    const auto& settings = GetFeature<GameContentFeature>()->Content(&SummarySettings::endGameSummary).data;
    if (!settings) return false;
    if (View()->_feature == FeatureType::None) {
        _milestone = ChooseFirst(settings->nextReward);
    } else {
        const auto* first = Parent()->Container().GetChild<EGSMilestoneProgressController>();
        _milestone = FindFurtherProgress(GetFeature<LevelCompleteFeature>()->Milestones(), View()->_feature,
                                         first->_milestone.Feature);
    }
    if (!settings->nextReward.active || _milestone.Target == 0) return false;
    View()->_featureIcon->SetSprite(View()->Engine().assets->FindSprite(_milestone.Icon));
    View()->Initialize(_milestone.Current, _milestone.Target, _milestone.Update,
                       static_cast<float>(settings->nextReward.animationThresholdInPercent) / 100);
    return true;
}

MilestoneProgressData EGSMilestoneProgressController::ChooseFirst(
    const EndGameSummaryNextRewardData& settings) {
    Preferences& preferences = *View()->Engine().preferences;
    StickyMilestoneData sticky;
    FromJson(preferences.GetText(StickyMilestoneKey), sticky);
    const MilestoneProgressData chosen =
        ChooseMilestone(GetFeature<LevelCompleteFeature>()->Milestones(), settings, sticky);
    // Who reaches a reward makes room for others.
    if (chosen.Update != 0 && chosen.Current + chosen.Update >= chosen.Target) sticky = {};
    if (sticky.lastStickyMilestoneFeature == FeatureType::None) {
        preferences.Delete(StickyMilestoneKey);
    } else {
        preferences.SetText(StickyMilestoneKey, ToJson(sticky));
    }
    return chosen;
}

void EGSMilestoneProgressController::Play(Done onComplete) {
    if (_milestone.Update == 0) return Report(onComplete);
    View()->PlayProgressAnimation([onComplete] { Report(onComplete); });
}

BaseController* EGSNextMechanicView::CreateController(BaseController& parent) {
    return &parent.CreateOver<EGSNextMechanicController>(*this);
}

bool EGSNextMechanicController::Prepare() {
    const auto& settings = GetFeature<GameContentFeature>()->Content(&SummarySettings::endGameSummary).data;
    const auto* levels = GetFeature<LevelProcessorFeature>();
    const LevelOutlook& outlook = levels->OutlookBeforeWin();
    const int level = GetFeature<LevelFeature>()->CurrentLevel(), start = levels->LastUnlockedMechanicLevel();
    if (!settings || !settings->nextMechanic.active || settings->nextMechanic.unlockLevel >= level ||
        outlook.NextNewMechanicLevel < level)
        return false;
    const int target = outlook.NextNewMechanicLevel - start;
    const int near = std::max(target - settings->nextMechanic.animationThresholdInLevel, 0);
    View()->Initialize(level - 1 - start, target, 1, static_cast<float>(near) / static_cast<float>(target));
    return true;
}

void EGSNextMechanicController::Play(Done onComplete) {
    View()->PlayProgressAnimation(
        WhileAlive([this, onComplete] { ShowNewMechanic([onComplete] { Report(onComplete); }); }));
}

void EGSNextMechanicController::Skip() {
    View()->PlayProgressInstantly();
    ShowNewMechanic({});
}

void EGSNextMechanicController::ShowNewMechanic(std::function<void()> onClosed) {
    const LevelOutlook& outlook = GetFeature<LevelProcessorFeature>()->OutlookBeforeWin();
    const bool isShown = outlook.NextNewMechanicLevel == GetFeature<LevelFeature>()->CurrentLevel() &&
                         GetFeature<FTUEFeature>()->TryShowUnlockMechanicsPopup(
                             outlook.NextNewMechanicType, PopupDisplayMode::OnTopShowPrevious, onClosed);
    if (isShown) {
        GetFeature<LevelProcessorFeature>()->SetLastUnlockedMechanicLevel(outlook.NextNewMechanicLevel);
    } else if (onClosed) {
        onClosed();
    }
}

}  // namespace vantrel

#include "game/events/symbols/yin_yang_popup.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/events/base/event_notices.h"
#include "game/events/symbols/yin_yang_progress_bar.h"
#include "game/events/symbols/yin_yang_records.h"
#include "game/goods/rewards/offered_button.h"
#include "game/level/play/gameplay_feature.h"

namespace vantrel {

void YinYangPopupView::SetProgress(int collectedSymbols, int requiredSymbols) {
    _progressBar->SetFillAmount(static_cast<float>(collectedSymbols) / static_cast<float>(requiredSymbols));
    _collectedTxt->SetText(std::to_string(collectedSymbols) + "/" + std::to_string(requiredSymbols));
}

/// Off while rewards are on their way, so that nothing opens over them.
void YinYangPopupView::SetButtonsActive(bool isActive) {
    for (const auto& button : {_playBtn, _infoButton}) button->SetInteractable(isActive);
}

void YinYangPopupController::OnViewLoaded() {
    _yinYangFeature = GetFeature<YinYangFeature>();
    YinYangPopupView& view = *View();
    auto* gameplay = GetFeature<GameplayFeature>();
    view._timerText->SetTime(_yinYangFeature->GetRemainingTime());
    view._playText->Translate("Level {0}",
                              std::vector<std::string>{std::to_string(gameplay->CurrentLevel())});
    Listen(view._infoButton, [this] { _yinYangFeature->ShowInfoPopup(); });
    Listen(view._playBtn, [this, gameplay] {
        View()->Close();
        gameplay->GoToGameplay();
    });
    view.SetButtonsActive(false);
    ShowMilestone();
}

/// A reward on its way would go on over the next popup.
void YinYangPopupController::OnClickedToClose() {
    if (View()->_closeButton->Interactable()) BasePopupController::OnClickedToClose();
}

void YinYangPopupController::ShowMilestone() {
    YinYangPopupView& view = *View();
    const bool isComplete = _yinYangFeature->AreMilestonesCompleted();
    view._textGo->SetActive(isComplete);
    const bool earnsReward = _yinYangFeature->IsCurrentMilestoneCompleted();
    if (earnsReward) view._closeButton->SetInteractable(false);
    // The button comes back after the reward, or not at all when everything is complete.
    if (isComplete || earnsReward) SetThere(*view._playBtn, false);
    const int index = _yinYangFeature->State().milestoneIndex - (isComplete ? 1 : 0);
    const MilestoneGc* milestone = _yinYangFeature->TryGetMilestone(index);
    if (!milestone) return;
    view._rewardView->Show(FromGameContentItems(milestone->reward));
    view.SetProgress(isComplete ? milestone->symbolsRequired : _yinYangFeature->State().collectedSymbols,
                     milestone->symbolsRequired);
}

void YinYangPopupController::RunProgressAnimation() {
    const int count = _yinYangFeature->CountMissingSymbols();
    if (count <= 0 && !_yinYangFeature->IsCurrentMilestoneCompleted()) return OnProgressAnimCompleted();
    const int start = _yinYangFeature->State().collectedSymbols;
    const int required =
        _yinYangFeature->TryGetMilestone(_yinYangFeature->State().milestoneIndex)->symbolsRequired;
    const float seconds = View()->progressBarAnimTime;
    Tweens& tweens = *View()->Engine().tweens;
    tweens.PunchScale(*View()->_symbol, {0.2f, 0.2f}, seconds, 4);
    const auto shown = std::make_shared<int>(start);
    tweens
        .To(
            View(), [start] { return start; },
            [this, shown, start, count, required](int symbols) {
                PlayCount("sfx_star", std::exchange(*shown, symbols) - start, symbols - start, count);
                View()->SetProgress(symbols, required);
            },
            start + count, seconds)
        ->OnComplete(WhileAlive([this] {
            const auto goOn = WhileAlive([this] {
                ShowMilestone();
                RunProgressAnimation();
            });
            const int milestone = _yinYangFeature->State().milestoneIndex;
            const auto showReached = WhileAlive([this, milestone, goOn] {
                Container().GetChild<YinYangProgressBarController>()->ShowReached(milestone, goOn);
            });
            const bool isCompleted =
                _yinYangFeature->UpdateEventProgress(View()->_rewardView.Get(), showReached);
            _hasReward = _hasReward || isCompleted;
            if (!isCompleted) OnProgressAnimCompleted();
        }));
}

void YinYangPopupController::OnProgressAnimCompleted() {
    View()->SetButtonsActive(true);
    View()->_closeButton->SetInteractable(true);
    SetThere(*View()->_playBtn, !_yinYangFeature->AreMilestonesCompleted());
    Container().GetChild<YinYangProgressBarController>()->TellWhatIsInChest();
    if (std::exchange(_hasReward, false)) _yinYangFeature->ShowInterstitial();
}

}  // namespace vantrel

#include "game/events/jigsaw/puzzle_popup.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/events/base/event_notices.h"
#include "game/events/jigsaw/puzzle_event_feature.h"
#include "game/goods/rewards/offered_button.h"
#include "game/level/play/gameplay_feature.h"

namespace vantrel {

void PuzzlePopupView::SetPlayButtonActive(bool isActive) {
    SetThere(*_playBtn, isActive);
    _closeButton->Object().SetActive(isActive);
}

/// Switched off while pieces appear, since the windows that these open would hide them.
void PuzzlePopupView::SetWaysOnActive(bool isActive) {
    for (const auto& button : {_infoBtn, _progressBtn}) button->SetInteractable(isActive);
}

void PuzzlePopupController::OnViewLoaded() {
    _puzzleEventFeature = GetFeature<PuzzleEventFeature>();
    PuzzlePopupView& view = *View();
    auto* gameplay = GetFeature<GameplayFeature>();
    view._timerTxt->SetTime(_puzzleEventFeature->GetRemainingTime());
    view._playText->Translate("Level {0}",
                              std::vector<std::string>{std::to_string(gameplay->CurrentLevel())});
    Listen(view._infoBtn, [this] { _puzzleEventFeature->ShowInfoPopup(); });
    Listen(view._progressBtn, [this] { _puzzleEventFeature->ShowPuzzleProgressPopup(); });
    Listen(view._playBtn, [this, gameplay] {
        View()->Close();
        gameplay->GoToGameplay();
    });
    Listen(OnStateChange, [this](PopupControllerCore&) {
        if (State() == PopupState::HideTransition) View()->_puzzleView->RunDisappearAnimation();
    });
    ShowPuzzle();
}

void PuzzlePopupController::OnInTransitionComplete() {
    const auto begin = WhileAlive([this] { DisplayShowUpAnim(); });
    // What is complete needs no explanation.
    if (_puzzleEventFeature->IsCurrentPuzzleCompleted() || _puzzleEventFeature->AreEventPuzzlesCompleted())
        return begin();
    _puzzleEventFeature->ShowInfoOnce("puzzle_info_shown", begin);
}

void PuzzlePopupController::TellWhatIsInChest() {
    const auto current = static_cast<size_t>(_puzzleEventFeature->CurrentPuzzle());
    if (current < _track.size()) _track[current]->TellWhatIsInChest();
}

/// The puzzle that is being put together, or the last one when all are done.
int PuzzlePopupController::ShownPuzzle() const {
    return std::min(_puzzleEventFeature->CurrentPuzzle(), _puzzleEventFeature->PuzzlesCount() - 1);
}

void PuzzlePopupController::ShowTitle() {
    View()->_puzzleTierTxt->Translate(
        "Puzzle {0}/{1}", std::vector<std::string>{std::to_string(ShownPuzzle() + 1),
                                                   std::to_string(_puzzleEventFeature->PuzzlesCount())});
}

void PuzzlePopupController::ShowWhatWaits() {
    PuzzlePopupView& view = *View();
    const bool isOver = _puzzleEventFeature->AreEventPuzzlesCompleted(),
               isWhole = _puzzleEventFeature->IsCurrentPuzzleCompleted();
    view._rewardView->Object().SetActive(!isOver);
    view._collectRewardsGo->SetActive(!isOver && !isWhole);
    view._claimRewardsGo->SetActive(!isOver && isWhole);
    view._allPuzzlesCompletedGo->SetActive(isOver);
}

void PuzzlePopupController::ShowPuzzle() {
    PuzzlePopupView& view = *View();
    const PuzzleEventFeature& event = *_puzzleEventFeature;
    const int puzzle = ShownPuzzle();
    ShowTitle();
    event.LoadPuzzle(puzzle, *view._puzzleView);
    _newPieces = _puzzleEventFeature->TakeNewPieces(puzzle);
    if (event.AreEventPuzzlesCompleted()) _newPieces.clear();
    for (const int piece : _newPieces) view._puzzleView->Piece(piece).SetAlpha(0);
    view._rewardView->Show(FromGameContentItems(event.SettingsOf(puzzle).reward));
    ShowWhatWaits();
    view.SetPlayButtonActive(!event.IsCurrentPuzzleCompleted());
    view.SetWaysOnActive(false);
    ShowTrack();
}

void PuzzlePopupController::ShowTrack() {
    using State = ProgressBarItemView::State;
    const PuzzleEventFeature& event = *_puzzleEventFeature;
    if (_track.empty()) _track = View()->_trackItem->CopyFor(event.Track());
    // On its way out the popup may meet the next cycle, which has other puzzles.
    for (int i = 0; i < static_cast<int>(_track.size()); ++i) {
        ProgressBarItemView& item = *_track[static_cast<size_t>(i)];
        const std::vector<bool> pieces = event.PiecesOf(i);
        const int current = event.CurrentPuzzle();
        item.Show(i < current    ? State::Done
                  : i == current ? State::Current
                                 : State::Ahead,
                  static_cast<float>(std::ranges::count(pieces, true)) / static_cast<float>(pieces.size()));
    }
}

/// New pieces come one after the other, faster the more there are. The last one may complete the puzzle.
/// While there is still something to find, a bubble tells for what, once nothing appears behind it any more.
void PuzzlePopupController::DisplayShowUpAnim() {
    constexpr size_t most = 16;
    const float pace = std::ceil(static_cast<float>(std::min(_newPieces.size(), most)) / 2);
    float delay = 0;
    for (const int piece : std::exchange(_newPieces, {}))
        delay += View()->_puzzleView->Piece(piece).DisplayAppearAnimation(pace, delay);
    View()->Engine().tweens->DelayedCall(View(), delay, [this] {
        if (_puzzleEventFeature->IsCurrentPuzzleCompleted()) return DisplayPuzzleAppearAnim();
        View()->SetWaysOnActive(true);
        TellWhatIsInChest();
    });
}

void PuzzlePopupController::DisplayPuzzleAppearAnim() {
    PuzzlePopupView& view = *View();
    Tweens& tweens = *view.Engine().tweens;
    PlaySound("music_win");
    DuckMusic(5.5f);
    view.finalPuzzleHighlight->SetAlpha(1);
    tweens.Fade(*view.finalPuzzleHighlight, 0, view.scalePuzzleAnimDuration);
    tweens.Fade(*view._puzzleCompletedGo, 1, view.signFadeDuration)->SetDelay(view.delayBeforeSign);
    tweens.PunchScale(view._puzzleView->Object(), {0.05f, 0.05f}, view.scalePuzzleAnimDuration, 2);
    view._confettiFX->Play();
    tweens.Fade(*view._sunrayFX, 1, view.sunrayFadeDuration)->OnComplete([this] {
        Vibrate(VibrationTarget::PuzzleComplete);
        ClaimPuzzleReward();
    });
}

/// The title counts on at once, the board once the reward has come and an advertisement has gone.
void PuzzlePopupController::ClaimPuzzleReward() {
    const auto goOn = WhileAlive([this] {
        View()->Engine().tweens->DelayedCall(View(), View()->delayBeforeSwitchingPuzzles,
                                             [this] { Restart(); });
    });
    const auto showAd = [event = _puzzleEventFeature, goOn] { event->ShowInterstitial(goOn); };
    _puzzleEventFeature->ClaimPuzzleReward(View()->_rewardView.Get(), showAd);
    ShowTitle();
    if (_puzzleEventFeature->AreEventPuzzlesCompleted()) ShowWhatWaits();
}

void PuzzlePopupController::Restart() {
    PuzzlePopupView& view = *View();
    Tweens& tweens = *view.Engine().tweens;
    ShowPuzzle();
    tweens.Fade(*view._puzzleCompletedGo, 0, view.signFadeDuration);
    tweens.Fade(*view._sunrayFX, 0, view.sunrayFadeDuration)->OnComplete([this] { DisplayShowUpAnim(); });
}

}  // namespace vantrel

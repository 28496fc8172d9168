#pragma once

#include "engine/render/draw_groups.h"
#include "engine/render/particle_system.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/events/base/event_track_item.h"
#include "game/events/jigsaw/puzzle_view.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

class PuzzleEventFeature;

class PuzzlePopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _playBtn, _infoBtn, _progressBtn;
    Ref<ExtendedText> _playText;
    Ref<TimerTextMesh> _timerTxt;
    Ref<ExtendedText> _puzzleTierTxt;
    Ref<ProgressBarItemView> _trackItem;  ///< copied for each puzzle
    Ref<PuzzleView> _puzzleView;
    Ref<PackageViewV2> _rewardView;
    /// Captions of the reward: before and after the picture is whole.
    Ref<SceneObject> _collectRewardsGo, _claimRewardsGo;
    Ref<SceneObject> _allPuzzlesCompletedGo;  ///< in place of the reward
    Ref<CanvasGroup> _puzzleCompletedGo;      ///< says that the picture is whole
    Ref<Image> finalPuzzleHighlight, _sunrayFX;
    Ref<ParticleSystem> _confettiFX;
    float scalePuzzleAnimDuration = 0.9f;  ///< of the flash and the jump of a whole picture
    float sunrayFadeDuration = 1;          ///< then its reward comes
    float delayBeforeSign = 1.5f, signFadeDuration = 1;
    float delayBeforeSwitchingPuzzles = 2;  ///< once its reward has arrived

    void SetPlayButtonActive(bool isActive);
    void SetWaysOnActive(bool isActive);

    BOOST_DESCRIBE_CLASS(PuzzlePopupView, (BasePopupView),
                         (_playBtn, _infoBtn, _progressBtn, _playText, _timerTxt, _puzzleTierTxt, _trackItem,
                          _puzzleView, _rewardView, _collectRewardsGo, _claimRewardsGo,
                          _allPuzzlesCompletedGo, _puzzleCompletedGo, finalPuzzleHighlight, _sunrayFX,
                          _confettiFX, scalePuzzleAnimDuration, sunrayFadeDuration, delayBeforeSign,
                          signFadeDuration, delayBeforeSwitchingPuzzles),
                         (), ())
};

/// Shows the puzzle that is being put together, lets the pieces appear that were won since, and hands over
/// the reward of one that is complete. Until then the player stays.
class PuzzlePopupController : public BasePopupController<PuzzlePopupView> {
public:
    PuzzlePopupController() { DefaultAssetName = "PuzzlePopup"; }

protected:
    void OnViewLoaded() override;
    void OnInTransitionComplete() override;

private:
    int ShownPuzzle() const;
    void ShowTitle();
    void ShowWhatWaits();
    void ShowPuzzle();
    void ShowTrack();
    void TellWhatIsInChest();
    void DisplayShowUpAnim();
    void DisplayPuzzleAppearAnim();
    void ClaimPuzzleReward();
    void Restart();

    PuzzleEventFeature* _puzzleEventFeature = nullptr;
    std::vector<int> _newPieces;
    std::vector<Ref<ProgressBarItemView>> _track;
};

}  // namespace vantrel

#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/image.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

class TheCollectorFeature;

/// Shows the collector, the tile that he wants, and how many there are.
class TheCollectorPopup : public BasePopupView {
public:
    Ref<ExtendedButton> _playButton, _infoButton;
    Ref<ExtendedText> _playText;
    Ref<Label> _progressText;
    Ref<TimerTextMesh> _timerText, _featureTimerText;
    Ref<Image> _progress, _tile, _tileInHand;
    Ref<Animator> _characterAnimator;  ///< holds the tile
    Ref<PackageViewV2> _rewardPackage;
    float _flyDuration = 0.5f, _flyTilesInterval = 0.05f;  ///< of the tiles that were won
    float _progressAnimDuration = 1;                       ///< from when the first of them lands
    float _nextTileAfterCompleteDelay = 1.2f;              ///< in which he enjoys the last one

    void SetButtonsState(bool isEnabled);
    /// Plays what he does at this moment: "Progress", "Win" or "Tile_Change". Then he waits again.
    void Act(const char* moment);
    void SetProgress(float amount, int max);

    BOOST_DESCRIBE_CLASS(TheCollectorPopup, (BasePopupView),
                         (_playButton, _infoButton, _playText, _progressText, _timerText, _featureTimerText,
                          _progress, _tile, _tileInHand, _characterAnimator, _rewardPackage, _flyDuration,
                          _flyTilesInterval, _progressAnimDuration, _nextTileAfterCompleteDelay),
                         (), ())
};

class TheCollectorPopupController : public BasePopupController<TheCollectorPopup> {
public:
    TheCollectorPopupController() { DefaultAssetName = "TheCollectorPopup"; }

protected:
    void OnViewLoaded() override;
    void OnInTransitionComplete() override;
    void OnClickedToClose() override;

private:
    void UpdateState();
    void AnimateToProgress();
    void ShowNow();
    void FlyTiles(int count);
    void PlayTileChangeAnimation();

    TheCollectorFeature* _theCollector = nullptr;
    bool _isMoving = false;  ///< the next tile waits until the player has seen what came of this one
};

}  // namespace vantrel

/*
 * Shows the tier as it stood before the last level, then lets that level's tiles fly in and the
 * bar catch up. If the tier is complete, the reward is claimed next and the tile changes,
 * otherwise the popup goes straight to ShowNow. From the start of the flight until ShowNow,
 * _isMoving holds back redraws and the buttons are disabled, so each path through the animation
 * has to end there.
 */
#include "game/events/collector/the_collector_popup.h"

#include <cmath>

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/events/base/event_notices.h"
#include "game/events/collector/the_collector_feature.h"
#include "game/events/collector/the_collector_records.h"
#include "game/goods/rewards/offered_button.h"
#include "game/level/play/gameplay_feature.h"

namespace vantrel {

namespace {

constexpr float TileChangeTime = 0.35f;  ///< until his clip has turned the tile round

}  // namespace

// The close button's state doubles as the lock that OnClickedToClose reads, so this also decides
// whether the popup may be closed.
void TheCollectorPopup::SetButtonsState(bool isEnabled) {
    for (const auto& button : {_closeButton, _infoButton, _playButton}) button->SetInteractable(isEnabled);
}

void TheCollectorPopup::Act(const char* moment) {
    _characterAnimator->Play(moment);
    _characterAnimator->OnEnd([this] { _characterAnimator->SetTrigger("Idle"); });
}

// The amount is fractional while the bar runs: 3.6 of 6 fills 0.6 of it and reads "4 / 6". As the
// divisor, max must not be zero.
void TheCollectorPopup::SetProgress(float amount, int max) {
    _progress->SetFillAmount(amount / static_cast<float>(max));
    _progressText->SetText(std::to_string(std::lround(amount)) + " / " + std::to_string(max));
}

void TheCollectorPopupController::OnViewLoaded() {
    _theCollector = GetFeature<TheCollectorFeature>();
    TheCollectorPopup& view = *View();
    auto* gameplay = GetFeature<GameplayFeature>();
    view._playText->Translate("Level {0}",
                              std::vector<std::string>{std::to_string(gameplay->CurrentLevel())});
    Listen(view._infoButton, [this] { _theCollector->ShowInfoPopup(); });
    Listen(view._playButton, [this, gameplay] {
        View()->Close();
        gameplay->GoToGameplay();
    });
    // A redraw during the animation would make the bar jump and show the next tile before the old
    // one has been turned. ShowNow makes up for the updates skipped here.
    Listen(_theCollector->OnStateUpdated, [this] {
        if (!_isMoving && _theCollector->IsActive()) UpdateState();
    });
    UpdateState();
}

void TheCollectorPopupController::OnInTransitionComplete() {
    if (_theCollector->TheCollectorData().firstTimeInfoShown) return AnimateToProgress();
    // The progress waits for the info popup's callback, which needs this controller and is
    // therefore wrapped in WhileAlive. The other callback holds only the feature.
    _theCollector->ShowInfoPopup(WhileAlive([this] { AnimateToProgress(); }),
                                 [event = _theCollector] { event->SetFirstTimeInfoShown(); });
}

/// Can't be closed while tiles or a reward are on their way.
void TheCollectorPopupController::OnClickedToClose() {
    if (View()->_closeButton->Interactable()) BasePopupController::OnClickedToClose();
}

void TheCollectorPopupController::UpdateState() {
    TheCollectorPopup& view = *View();
    const auto& data = _theCollector->TheCollectorData();
    for (const auto& tile : {view._tile, view._tileInHand})
        tile->SetSprite(view.Engine().assets->FindSprite(data.tileSpriteName));
    // The last level's tiles are left out, as they have yet to fly: with 6 collected, 3 of them
    // just now, the bar starts at 3. Once lastCollectAmount is reset, this is the full count.
    view.SetProgress(static_cast<float>(data.collectedAmount - data.lastCollectAmount),
                     _theCollector->CurrentTier().collectAmount);
    view._timerText->SetTime(_theCollector->GetExpiresAtTime());
    // The tier's timer is hidden with its parent unless the tier ends before the event does, since
    // the event's own timer is shown anyway.
    view._timerText->Object().Parent()->SetActive(_theCollector->GetExpiresAtTime() <
                                                  _theCollector->GetRemainingTime());
    view._featureTimerText->SetTime(_theCollector->GetRemainingTime());
    view._rewardPackage->Show(FromGameContentItem(_theCollector->CurrentTier().reward));
    SetThere(*view._playButton, !_theCollector->Complete());  // the reward comes first
}

/// The tiles of the last level fly to the others. When that completes the tier, its reward comes, and then
/// another tile.
void TheCollectorPopupController::AnimateToProgress() {
    const auto& data = _theCollector->TheCollectorData();
    // The data is a reference to the live record, so the count is taken before
    // ResetLastCollectedAmount changes it.
    const int count = data.lastCollectAmount, max = _theCollector->CurrentTier().collectAmount;
    const bool isComplete = _theCollector->Complete();
    // A complete tier goes on even without new tiles, for instance when its reward was not claimed
    // on an earlier visit. The bar then stands still, but the claim follows.
    if (count <= 0 && !isComplete) return;
    TheCollectorPopup& view = *View();
    // Set before the reset below, so that a state update coming from it can't redraw the popup.
    _isMoving = true;
    view.SetButtonsState(false);
    FlyTiles(count);
    _theCollector->ResetLastCollectedAmount();
    Tweens& tweens = *view.Engine().tweens;
    const auto from = static_cast<float>(data.collectedAmount - count);
    // The bar waits for one flight, as the first tile starts without a delay. With the default
    // times it moves from 0.5 to 1.5 seconds.
    tweens
        .To(
            &view, [from] { return from; }, [&view, max](float amount) { view.SetProgress(amount, max); },
            static_cast<float>(data.collectedAmount), view._progressAnimDuration)
        ->SetDelay(view._flyDuration)
        ->OnComplete([this, isComplete, &tweens] {
            View()->Act(isComplete ? "Win" : "Progress");
            if (!isComplete) return ShowNow();
            PlaySound("sfx_unlock");
            // The buttons stay disabled through the delay and the claim, until the tile change has
            // reached ShowNow.
            tweens.DelayedCall(View(), View()->_nextTileAfterCompleteDelay, [this] {
                _theCollector->ClaimReward(View()->_rewardPackage.Get(),
                                           WhileAlive([this] { PlayTileChangeAnimation(); }));
            });
        });
}

void TheCollectorPopupController::ShowNow() {
    _isMoving = false;
    UpdateState();
    View()->SetButtonsState(true);
}

// Each tile is a copy of the wanted one under the same parent, so the target's local position
// serves as the goal of the jump. The copies start at scale 0 in his hand, unseen until their
// turn, and destroy themselves on landing. A count of zero makes none.
void TheCollectorPopupController::FlyTiles(int count) {
    const TheCollectorPopup& view = *View();
    Tweens& tweens = *view.Engine().tweens;
    SceneObject& target = view._tile->Object();
    const Vec3 from = view._tileInHand->Object().WorldPosition(), to = target.LocalPosition();
    for (int i = 0; i < count; ++i) {
        SceneObject& tile = target.Copy(target.Parent());
        tile.SetWorldPosition(from);
        tile.SetLocalScale(0);
        const float delay = view._flyTilesInterval * static_cast<float>(i);
        tweens.Scale(tile, 1, view._flyDuration)->SetDelay(delay);
        tweens.JumpLocal(tile, to, 60, view._flyDuration)
            ->SetDelay(delay)
            ->SetEase(Ease::InOutSine)
            ->OnComplete([&tile] {
                PlaySound("sfx_tile_rack");
                Vibrate(VibrationTarget::CollectorTilesAddToBar);
                tile.Destroy();
            });
    }
}

void TheCollectorPopupController::PlayTileChangeAnimation() {
    View()->Act("Tile_Change");
    PlaySound("sfx_flip");
    // The redraw brings the new icon, so it has to wait until the clip has the tile turned round.
    View()->Engine().tweens->DelayedCall(View(), TileChangeTime, [this] {
        ShowNow();
        _theCollector->ShowInterstitial();
    });
}

}  // namespace vantrel

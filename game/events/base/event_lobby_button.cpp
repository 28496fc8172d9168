#include "game/events/base/event_lobby_button.h"

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "framework/popups/popup_service.h"
#include "framework/stage/stage_service.h"
#include "framework/states/fsm.h"
#include "game/events/base/live_event_feature.h"
#include "game/goods/notices/lobby_button.h"
#include "game/goods/rewards/on_screen.h"
#include "game/ground/states/state_ids.h"

namespace vantrel {

void EventLobbyButtonController::OnViewLoaded() {
    _feature = FindEvent();
    Listen(View()->_button, [this] { _feature->ShowEventPopup(); });
    Listen(GetService<ClientFSM>()->OnStateChange, [this](FSMState&) { UpdateState(); });
    Listen(_feature->OnStateUpdated, [this] { UpdateState(); });
    View()->Object().SetActive(false);
}

void EventLobbyButtonController::UpdateState() {
    View()->Engine().tweens->KillTarget(*View());
    if (!GetService<ClientFSM>()->IsIn(StateId::Lobby)) return;
    const bool isOffered = _feature->IsOffered();
    View()->Object().SetActive(isOffered);
    if (!isOffered) return View()->_timerTextMesh->StopTime();
    View()->_timerTextMesh->SetTime(_feature->GetRemainingTime());
    DisplayFeatureProgress();
}

void EventLobbyButtonController::DisplayFeatureProgress() {
    const LobbyProgress progress = _feature->GetLobbyProgress();
    EventLobbyButtonView& view = *View();
    if (!progress.icon.empty()) view._icon->SetSprite(view.Engine().assets->FindSprite(progress.icon));
    view.notificationMark->SetActive(_feature->HasNews());
    // If everything is done and no reward waits, the last reward has been fetched.
    StandBack(view.Object(), progress.before >= 1 && !_feature->HasNews());
    view._gainedTxt->Object().SetActive(false);
    for (const auto& glow : {view._iconGlow, view._progressBarGlow}) glow->SetAlpha(0);
    for (const auto& bar : {view._progressBar, view._progressBarGlow}) bar->SetFillAmount(progress.before);
    progress.gained > 0 ? AwaitAttention() : _feature->SetLobbyProgressSeen();
}

/// Waits until the player has an eye for the button: rewards fly first, popups come, some only a moment after
/// each other, and the player may be on another page.
void EventLobbyButtonController::AwaitAttention() {
    const auto hasAttention = [this] {
        const SceneObject& button = View()->Object();
        return IsOnScreen(*button.GetTopParent(), button) && View()->_button->IsInteractable() &&
               GetService<StageService>()->IsFree() && !GetService<ClientFSM>()->IsTransitionActive() &&
               !GetService<PopupService>()->IsLogicallyBlocked();
    };
    const auto lookAgain = [this, hasAttention, hadAttention = hasAttention()] {
        if (hadAttention && hasAttention())
            ShowGain();
        else
            AwaitAttention();
    };
    View()->Engine().tweens->DelayedCall(View(), View()->_animStartDelay, lookAgain);
}

/// The icon jumps and lights up, and then the way to the next reward grows.
void EventLobbyButtonController::ShowGain() {
    constexpr float jumpTime = 0.45f, fillTime = 0.5f, glow = 0.5f;
    const LobbyProgress progress = _feature->TakeLobbyProgress();
    EventLobbyButtonView& view = *View();
    Tweens& tweens = *view.Engine().tweens;
    SceneObject& text = view._gainedTxt->Object();
    view._gainedTxt->SetText("+" + std::to_string(progress.gained));
    text.SetActive(true);
    text.SetLocalScale(0);
    const auto fill = [&](Image& bar) {
        const auto tween = tweens.To(
            &view, [&bar] { return bar.FillAmount(); }, [&bar](float amount) { bar.SetFillAmount(amount); },
            progress.now, fillTime);
        return tween->SetEase(Ease::OutSine);
    };
    const auto motion = tweens.NewSequence(&view);
    motion->AppendCallback([&view] { view._itemJumpAnim->Play("Jump"); });
    motion->Append(tweens.Scale(text, 1, jumpTime)->SetEase(Ease::OutBack));
    motion->AppendCallback([] { Vibrate(VibrationTarget::LobbyFeatureGained); });
    motion->Append(tweens.Fade(*view._iconGlow, glow, 0.15f));
    motion->Append(tweens.Fade(*view._iconGlow, 0, 0.25f));
    motion->Append(tweens.Fade(*view._progressBarGlow, glow, 0.3f));
    motion->Append(fill(*view._progressBarGlow));
    motion->Append(fill(*view._progressBar));
    motion->Append(tweens.Fade(*view._progressBarGlow, 0, 0.5f));
    motion->Append(tweens.Scale(text, 0, 0.25f)->SetEase(Ease::InBack));
}

}  // namespace vantrel

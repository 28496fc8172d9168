#include "game/events/base/event_lobby_button.h"

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "game/events/base/live_event_feature.h"
#include "game/goods/notices/lobby_button.h"
#include "game/ground/states/state_ids.h"

namespace vantrel {

void EventLobbyButtonController::OnViewLoaded() {
    _feature = FindEvent();
    Listen(View()->_button, [this] { _feature->ShowEventPopup(); });
    Listen(GetService<ClientFSM>()->OnStateChange, [this](FSMState&) { UpdateState(); });
    Listen(_feature->OnStateUpdated, [this] { UpdateState(); });
    Listen(GetService<PopupService>()->OnNoMorePopupsToShow, [this] {
        if (_isCovered) UpdateState();
    });
    View()->Object().SetActive(false);
}

void EventLobbyButtonController::UpdateState() {
    const FSMState* state = GetService<ClientFSM>()->CurrentState();
    if (!state || state->StateId() != static_cast<int>(StateId::Lobby)) return;
    const bool isOffered = _feature->IsOffered();
    View()->Object().SetActive(isOffered);
    if (!isOffered) return View()->_timerTextMesh->StopTime();
    View()->_timerTextMesh->SetTime(_feature->GetRemainingTime());
    _isCovered = GetService<PopupService>()->IsActiveAnyPopup();
    if (!_isCovered) DisplayFeatureProgress();
}

void EventLobbyButtonController::DisplayFeatureProgress() {
    const LobbyProgress progress = _feature->TakeLobbyProgress();
    EventLobbyButtonView& view = *View();
    view.Engine().tweens->KillTarget(view);
    if (!progress.icon.empty()) view._icon->SetSprite(view.Engine().assets->FindSprite(progress.icon));
    view.notificationMark->SetActive(_feature->HasNews());
    // A way that is done, with no reward at its end, was the last one.
    StandBack(view.Object(), progress.before >= 1 && !_feature->HasNews());
    view._gainedTxt->Object().SetActive(false);
    for (const auto& glow : {view._iconGlow, view._progressBarGlow}) glow->SetAlpha(0);
    for (const auto& bar : {view._progressBar, view._progressBarGlow}) bar->SetFillAmount(progress.before);
    if (progress.gained > 0) ShowGain(progress.gained, progress.now);
}

/// The icon jumps and lights up, and then the way to the next reward grows.
void EventLobbyButtonController::ShowGain(int gained, float progress) {
    constexpr float startDelay = 0.3f, jumpTime = 0.45f, fillTime = 0.5f, glow = 0.5f;
    EventLobbyButtonView& view = *View();
    Tweens& tweens = *view.Engine().tweens;
    SceneObject& text = view._gainedTxt->Object();
    view._gainedTxt->SetText("+" + std::to_string(gained));
    text.SetActive(true);
    text.SetLocalScale(0);
    const auto fill = [&](Image& bar) {
        const auto tween = tweens.To(
            &view, [&bar] { return bar.FillAmount(); }, [&bar](float amount) { bar.SetFillAmount(amount); },
            progress, fillTime);
        return tween->SetEase(Ease::OutSine);
    };
    const auto motion = tweens.NewSequence(&view);
    motion->AppendInterval(startDelay);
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

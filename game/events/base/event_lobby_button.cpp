#include "game/events/base/event_lobby_button.h"

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "framework/states/fsm.h"
#include "game/events/base/live_event_feature.h"
#include "game/ground/states/state_ids.h"

namespace vantrel {

void EventLobbyButtonController::OnViewLoaded() {
    _feature = FindEvent();
    Listen(View()->_button, [this] { _feature->ShowEventPopup(); });
    Listen(GetService<ClientFSM>()->OnStateChange, [this](FSMState&) { Refresh(); });
    Listen(_feature->OnStateUpdated, [this] { Refresh(); });
    View()->Object().SetActive(false);
}

void EventLobbyButtonController::Refresh() {
    const FSMState* state = GetService<ClientFSM>()->CurrentState();
    if (!state || state->StateId() != static_cast<int>(StateId::Lobby)) return;
    const bool isOffered = _feature->IsOffered();
    View()->Object().SetActive(isOffered);
    if (!isOffered) return View()->_timer->StopTime();
    View()->_timer->SetTime(_feature->SecondsLeft());
    ShowProgress();
}

void EventLobbyButtonController::ShowProgress() {
    const LobbyProgress progress = _feature->TakeLobbyProgress();
    Image& bar = *View()->_progressBar;
    SceneObject& gained = View()->_gainedTxt->Object();
    Tweens& tweens = *View()->Engine().tweens;
    if (!progress.icon.empty()) View()->_icon->SetSprite(View()->Engine().assets->FindSprite(progress.icon));
    tweens.KillTarget(bar);
    tweens.KillTarget(gained);
    gained.SetActive(progress.gained > 0);
    bar.SetFillAmount(progress.before);
    if (progress.gained <= 0) return;
    View()->_gainedTxt->SetText("+" + std::to_string(progress.gained));
    gained.SetLocalScale(0);
    tweens.Scale(gained, 1, 0.35f)->SetEase(Ease::OutBack)->SetDelay(0.3f);
    tweens.Scale(gained, 0, 0.25f)->SetEase(Ease::InBack)->SetDelay(2.2f);
    tweens
        .To(
            &bar, [&bar] { return bar.FillAmount(); }, [&bar](float amount) { bar.SetFillAmount(amount); },
            progress.now, 0.5f)
        ->SetEase(Ease::OutSine)
        ->SetDelay(0.75f)
        ->OnComplete(WhileAlive([this] {
            Vibrate(VibrationTarget::LobbyFeatureGained);
            View()->Engine().tweens->PunchScale(View()->_button->Object(), {0.12f, 0.12f}, 0.3f, 3);
        }));
}

}  // namespace vantrel

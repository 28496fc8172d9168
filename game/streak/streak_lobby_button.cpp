/*
 * Keeps a lobby button in step with one of the two streak events. Entering the lobby and each of
 * the feature's four events lead to Refresh, which hides the button or sets its timer and goes on
 * to ShowProgress. That compares the current wins with the number remembered from the last showing
 * and animates the difference.
 */
#include "game/streak/streak_lobby_button.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/vibration_service.h"
#include "framework/states/fsm.h"
#include "game/states/state_ids.h"
#include "game/streak/base_streak_feature.h"

namespace vantrel {

BaseController* StreakLobbyButtonView::CreateController(BaseController& parent) {
    return &parent.CreateOver<StreakLobbyButtonController>(*this);
}

void StreakLobbyButtonController::OnViewLoaded() {
    // The cast gives both branches a common type; pointers to two sibling classes have none.
    _feature = View()->_isDragon ? static_cast<BaseStreakFeature*>(GetFeature<DragonStreakFeature>())
                                 : GetFeature<WinStreakFeature>();
    _subscriptions.push_back(View()->_button->AddListener([this] { _feature->ShowEventPopup(); }));
    _subscriptions.push_back(GetService<ClientFSM>()->OnStateChange.Add([this](FSMState& state) {
        if (state.StateId() == static_cast<int>(StateId::Lobby)) Refresh();
    }));
    for (Event<>* event : {&_feature->OnStartWinStreakEvent, &_feature->OnFinishWinStreakEvent,
                           &_feature->OnMilestoneCompleted, &_feature->OnWinStreakProgressRestored})
        _subscriptions.push_back(event->Add([this] { Refresh(); }));
    // Stays hidden until the first Refresh has found an open event.
    View()->Object().SetActive(false);
}

void StreakLobbyButtonController::Refresh() {
    const bool isOpen = _feature->IsActive() && !_feature->IsComplete();
    View()->Object().SetActive(isOpen);
    if (!isOpen) return View()->_timer->StopTime();
    View()->_timer->SetTime(_feature->SecondsLeft());
    ShowProgress();
}

void StreakLobbyButtonController::ShowProgress() {
    const int wins = _feature->State().wins;
    // While a lost streak is on offer, the remembered number belongs to the old streak. With 5
    // remembered and 2 new wins, counting from 0 shows +2, where counting from 5 would show no
    // gain.
    const int shown = _feature->LostProgress() ? 0 : _feature->Remembered(BaseStreakFeature::LastLobbyWins);
    const auto progress = [this](int count) {
        return ProgressToReward(_feature->Milestones(), _feature->State(), count);
    };
    Image& bar = *View()->_progressBar;
    Label& gained = *View()->_collectedWinsTxt;
    Tweens& tweens = *View()->Engine().tweens;
    // Tweens of an earlier call must end first, or they would go on writing over the values set
    // below.
    tweens.KillTarget(bar);
    tweens.KillTarget(gained.Object());
    gained.Object().SetActive(wins > shown);
    bar.SetFillAmount(progress(wins > shown ? shown : wins));
    if (wins == shown) return;
    // Stored after a drop too, so that the next gain counts from the lower number: 5 down to 1,
    // then 2 wins show +1.
    _feature->Remember(BaseStreakFeature::LastLobbyWins, wins);
    if (wins < shown) return;
    gained.SetText("+" + std::to_string(wins - shown));
    gained.Object().SetLocalScale(0);
    tweens.Scale(gained.Object(), 1, 0.35f)->SetEase(Ease::OutBack)->SetDelay(0.3f);
    tweens.Scale(gained.Object(), 0, 0.25f)->SetEase(Ease::InBack)->SetDelay(2.2f);
    tweens
        .To(
            &bar, [&bar] { return bar.FillAmount(); }, [&bar](float amount) { bar.SetFillAmount(amount); },
            progress(wins), 0.5f)
        ->SetEase(Ease::OutSine)
        ->SetDelay(0.75f)
        ->OnComplete(WhileAlive([this] {
            if (auto* vibration = GetService<VibrationService>())
                vibration->Vibrate(VibrationTarget::LobbyFeatureGained);
            View()->Engine().tweens->PunchScale(View()->_button->Object(), {0.12f, 0.12f}, 0.3f, 3);
        }));
}

}  // namespace vantrel

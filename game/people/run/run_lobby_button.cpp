/*
 * Drives two small displays of the timed race: a lobby button that comes and goes with it, and a
 * label with the time of the run. Each view creates its controller, which registers its listeners
 * when the view has loaded and then redraws from the feature, so no copy of the race's state is
 * kept here. The lobby button stays hidden until the lobby is entered or the feature raises its
 * event.
 */
#include "game/people/run/run_lobby_button.h"

#include "framework/states/fsm.h"
#include "game/ground/states/state_ids.h"
#include "game/level/levels/level_data.h"
#include "game/level/play/gameplay_feature.h"
#include "game/people/run/leaderboard_samurai_blitz_feature.h"
#include "game/people/run/samurai_blitz_feature.h"

namespace vantrel {

BaseController* SamuraiBlitzLobbyView::CreateController(BaseController& parent) {
    return &parent.CreateOver<SamuraiBlitzLobbyController>(*this);
}

void SamuraiBlitzLobbyController::OnViewLoaded() {
    auto* feature = GetFeature<SamuraiBlitzFeature>();
    Listen(View()->_button, [feature] { feature->ShowPlayPopup(); });
    Listen(feature->OnStateUpdated, [this] { Refresh(); });
    Listen(GetService<ClientFSM>()->OnStateChange, [this](FSMState& state) {
        if (!state.Is(StateId::Lobby)) return;
        // Also without a run that is on: a prize may wait from the last one.
        GetFeature<LeaderboardSamuraiBlitzFeature>()->Fetch();
        Refresh();
    });
    View()->Object().SetActive(false);
}

void SamuraiBlitzLobbyController::Refresh() {
    const auto* feature = GetFeature<SamuraiBlitzFeature>();
    SamuraiBlitzLobbyView& view = *View();
    view.Object().SetActive(feature->IsActive());
    // Between two races there is nothing to count down, so the timer is stopped and the rest is
    // left alone.
    if (!feature->IsActive()) return view._timerTextMesh->StopTime();
    const bool isFree = feature->AvailableFreeTries() > 0;
    view._freeGroup->SetActive(isFree);
    view._timerTextMesh->Object().SetActive(!isFree);
    view._timerTextMesh->SetTime(feature->TimeLeft());
}

BaseController* RunStopwatchView::CreateController(BaseController& parent) {
    return &parent.CreateOver<RunStopwatchController>(*this);
}

void RunStopwatchController::OnViewLoaded() {
    auto* feature = GetFeature<SamuraiBlitzFeature>();
    const auto show = [this, feature] { View()->_time->SetText(TimedRun::TimeToString(feature->RunTime())); };
    View()->Object().SetActive(GetFeature<GameplayFeature>()->CurrentGameType() == GameType::SamuraiBlitz);
    Listen(feature->OnTimerUpdate, show);
    // Without this call the label would keep its former text until the next OnTimerUpdate.
    show();
}

}  // namespace vantrel

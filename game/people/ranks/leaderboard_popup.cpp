#include "game/people/ranks/leaderboard_popup.h"

#include "framework/states/fsm.h"
#include "game/ground/states/state_ids.h"
#include "game/people/ranks/leaderboard_page.h"

namespace vantrel {

void LeaderboardPopupController::OnViewLoaded() {
    auto* boards = Container().GetChild<MainLeaderboardController>();
    boards->OnScreenPositionChange(1);
    // The way into a level may lead past other popups, which wait for this one to go.
    Listen(boards->View()->_playButton, [this] { View()->Close(); });
}

BaseController* LeaderboardLobbyView::CreateController(BaseController& parent) {
    return &parent.CreateOver<LeaderboardLobbyController>(*this);
}

void LeaderboardLobbyController::OnViewLoaded() {
    auto* feature = GetFeature<LeaderboardFeature>();
    Listen(View()->_button, [feature] { feature->ShowPopup(); });
    Listen(feature->OnLeaderboardUpdated, [this] { Refresh(); });
    Listen(GetService<ClientFSM>()->OnStateChange, [this](FSMState& state) {
        if (state.Is(StateId::Lobby)) Refresh();
    });
    Refresh();
}

void LeaderboardLobbyController::Refresh() {
    const auto* feature = GetFeature<LeaderboardFeature>();
    const int64_t left = feature->GetEndTime();
    const LeaderboardLobbyView& view = *View();
    view.Object().SetActive(feature->IsActive());
    view._timerTextMesh->Object().SetActive(left > 0);
    view._timerTextMesh->SetTime(left);
}

}  // namespace vantrel

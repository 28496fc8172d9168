#include "game/lobby/wing.h"

#include "framework/client/parts.h"
#include "game/lobby/screen/bottom_panel.h"
#include "game/lobby/screen/lobby_controller.h"
#include "game/lobby/screen/lobby_home.h"
#include "game/lobby/screen/lobby_page.h"
#include "game/lobby/screen/top_panel.h"

namespace vantrel {

void OpenLobbyScreen(Parts& parts) {
    parts.AddComponents<LobbyView, LobbyPageView, LobbyHomeView, TopPanelView, BottomPanelView,
                        BottomPanelButtonView>();
}

}  // namespace vantrel

#include "game/lobby/screen/components.h"

#include "game/lobby/screen/lobby_controller.h"

namespace vantrel {

void AddLobbyComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<LobbyView>(), &ClassOf<LobbyPageView>(),
                                   &ClassOf<LobbyHomeView>(), &ClassOf<TopPanelView>(),
                                   &ClassOf<BottomPanelView>(), &ClassOf<BottomPanelButtonView>()});
}

}  // namespace vantrel

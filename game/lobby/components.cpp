/*
 * Appends the description of LobbyView to the caller's list of component classes.
 */
#include "game/lobby/components.h"

#include "game/lobby/lobby_controller.h"

namespace vantrel {

void AddLobbyComponents(std::vector<const ComponentClass*>& classes) { classes.push_back(&ClassOf<LobbyView>()); }

}  // namespace vantrel

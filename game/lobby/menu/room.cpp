#include "game/lobby/wing.h"

#include "framework/client/parts.h"
#include "game/lobby/menu/hamburger_menu.h"

namespace vantrel {

void OpenMenu(Parts& parts) { parts.AddComponents<HamburgerButtonView, HamburgerMenuView>(); }

}  // namespace vantrel

/*
 * Adds the classes of the streak views to the caller's list of component classes.
 */
#include "game/streak/components.h"

#include "game/streak/streak_event_popup.h"
#include "game/streak/streak_lobby_button.h"
#include "game/streak/streak_notices.h"
#include "game/streak/streak_strip.h"

namespace vantrel {

// Appends behind what is there already. The list holds pointers, not copies, so the described
// classes have to live as long as it does.
void AddStreakComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<WinStreakTowerTileView>(), &ClassOf<WinStreakEventPopupView>(),
                                   &ClassOf<WinStreakAnnouncePopupView>(), &ClassOf<WinStreakInfoPopupView>(),
                                   &ClassOf<KeepYourStreakPopupView>(), &ClassOf<StreakLobbyButtonView>(),
                                   &ClassOf<EGSStreakView>(), &ClassOf<EGSStreakTileView>()});
}

}  // namespace vantrel

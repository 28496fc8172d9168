#include "game/events/streak/components.h"

#include "game/events/streak/keep_your_streak_popup.h"
#include "game/events/streak/streak_event_popup.h"
#include "game/events/streak/streak_lobby_button.h"
#include "game/events/streak/streak_strip.h"

namespace vantrel {

void AddStreakComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<WinStreakTowerTileView>(), &ClassOf<WinStreakEventPopupView>(),

                                   &ClassOf<KeepYourStreakPopupView>(), &ClassOf<StreakLobbyButtonView>(),
                                   &ClassOf<EGSStreakView>(), &ClassOf<EGSStreakTileView>()});
}

}  // namespace vantrel

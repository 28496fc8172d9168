#include "game/events/wing.h"

#include "framework/client/parts.h"
#include "game/events/streak/base_streak_feature.h"
#include "game/events/streak/keep_your_streak_popup.h"
#include "game/events/streak/streak_event_popup.h"
#include "game/events/streak/streak_lobby_button.h"
#include "game/events/streak/streak_strip.h"

namespace vantrel {

void OpenStreak(Parts& parts) {
    parts.AddFeature<WinStreakFeature>(43);
    parts.AddFeature<DragonStreakFeature>(44);
    parts.AddComponents<WinStreakTowerTileView, WinStreakEventPopupView, KeepYourStreakPopupView,
                        BaseStreakLobbyButtonView, EGSStreakView, EGSStreakTileView>();
}

}  // namespace vantrel

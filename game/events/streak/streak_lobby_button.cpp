#include "game/events/streak/streak_lobby_button.h"

#include "game/events/streak/base_streak_feature.h"

namespace vantrel {

BaseController* BaseStreakLobbyButtonView::CreateController(BaseController& parent) {
    if (_isDragon) return &parent.CreateOver<LobbyButtonOf<DragonStreakFeature>>(*this);
    return &parent.CreateOver<LobbyButtonOf<WinStreakFeature>>(*this);
}

}  // namespace vantrel

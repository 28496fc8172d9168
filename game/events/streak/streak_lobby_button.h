#pragma once

#include "game/events/base/event_lobby_button.h"

namespace vantrel {

/// The lobby's button of either streak event.
class BaseStreakLobbyButtonView : public EventLobbyButtonView {
public:
    bool _isDragon = false;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(BaseStreakLobbyButtonView, (EventLobbyButtonView), (_isDragon), (), ())
};

}  // namespace vantrel

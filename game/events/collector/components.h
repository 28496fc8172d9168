#pragma once

#include "game/events/base/event_lobby_button.h"

namespace vantrel {

/// The way to the collector, with the tile that is wanted.
class TheCollectorIconView : public EventLobbyButtonView {
public:
    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(TheCollectorIconView, (EventLobbyButtonView), (), (), ())
};

void AddCollectorComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

#pragma once

#include "game/events/base/event_lobby_button.h"

namespace vantrel {

/// The way to the symbols.
class YinYangLobbyButtonView : public EventLobbyButtonView {
public:
    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(YinYangLobbyButtonView, (EventLobbyButtonView), (), (), ())
};

void AddSymbolsComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

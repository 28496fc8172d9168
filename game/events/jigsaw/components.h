/*
 * Declares the lobby button that leads to the puzzles, and the function that appends the jigsaw's
 * component classes to a list.
 */
#pragma once

#include "game/events/base/event_lobby_button.h"

namespace vantrel {

/// The way to the puzzles.
class PuzzleLobbyButtonView : public EventLobbyButtonView {
public:
    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(PuzzleLobbyButtonView, (EventLobbyButtonView), (), (), ())
};

void AddJigsawComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

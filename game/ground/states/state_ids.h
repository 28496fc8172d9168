#pragma once

#include <boost/describe/enum.hpp>

namespace vantrel {

/// The states of the application, and the ways between them. There is no way back to Login but a restart.
enum class StateId { Login = 0, Lobby = 1, Gameplay = 2 };
BOOST_DESCRIBE_ENUM(StateId, Login, Lobby, Gameplay)

enum class StateTransitionId { ToLobby = 0, ToGameplay = 1 };
BOOST_DESCRIBE_ENUM(StateTransitionId, ToLobby, ToGameplay)

}  // namespace vantrel

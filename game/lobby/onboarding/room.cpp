#include "game/lobby/wing.h"

#include "framework/client/parts.h"
#include "game/lobby/onboarding/lobby_hints_feature.h"

namespace vantrel {

void OpenOnboarding(Parts& parts) { parts.AddFeature<LobbyHintsFeature>(); }

}  // namespace vantrel

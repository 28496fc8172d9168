#include "game/player/wing.h"

#include "framework/client/parts.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void OpenUser(Parts& parts) { parts.AddFeature<UserStateFeature>(4); }

}  // namespace vantrel

#include "game/player/wing.h"

#include "framework/client/parts.h"
#include "game/player/update/game_update_feature.h"

namespace vantrel {

void OpenUpdate(Parts& parts) {
    parts.AddFeature<GameUpdateFeature>(7);
    parts.AddComponents<UpdatePopupView>();
}

}  // namespace vantrel

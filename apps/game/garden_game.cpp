#include "apps/game/garden_game.h"

#include "engine/runtime/runtime.h"

namespace vantrel {

void StartGardenGame(Runtime& runtime) { runtime.views.Create(runtime.scene, "Garden", nullptr); }

}  // namespace vantrel

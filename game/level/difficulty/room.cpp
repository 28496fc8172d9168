#include "game/level/wing.h"

#include "framework/client/parts.h"
#include "game/level/difficulty/dynamic_difficulty_debug_view.h"
#include "game/level/difficulty/dynamic_difficulty_feature.h"

namespace vantrel {

void OpenDifficulty(Parts& parts) {
    parts.AddFeature<DynamicDifficultyFeature>(26);
    parts.AddComponents<DynamicDifficultyDebugView>();
}

}  // namespace vantrel

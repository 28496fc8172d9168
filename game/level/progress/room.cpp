#include "game/level/wing.h"

#include "framework/client/parts.h"
#include "game/level/progress/level_feature.h"

namespace vantrel {

void OpenProgress(Parts& parts) { parts.AddFeature<LevelFeature>(9); }

}  // namespace vantrel

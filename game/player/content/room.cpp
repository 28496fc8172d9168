#include "game/player/wing.h"

#include "framework/client/parts.h"
#include "game/player/content/feature_flags_feature.h"
#include "game/player/content/game_content_feature.h"

namespace vantrel {

void OpenContent(Parts& parts) {
    parts.AddFeature<GameContentFeature>(34);
    parts.AddFeature<FeatureFlagsFeature>(49);
}

}  // namespace vantrel

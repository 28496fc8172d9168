/*
 * Registers the two debug features with the given parts, one number with each.
 */
#include "game/ground/wing.h"

#include "framework/client/parts.h"
#include "game/ground/debug/debug_features.h"

namespace vantrel {

void OpenDebug(Parts& parts) {
    parts.AddFeature<DebugSkipAnimationFeature>(0);
    parts.AddFeature<DebugActivateFeature>(47);
}

}  // namespace vantrel

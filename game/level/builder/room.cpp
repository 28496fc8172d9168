/*
 * Registers the level builder's feature and the view of its leave popup with the client's parts.
 */
#include "game/level/wing.h"

#include "framework/client/parts.h"
#include "game/level/builder/leave_popup.h"
#include "game/level/builder/level_builder_feature.h"

namespace vantrel {

void OpenBuilder(Parts& parts) {
    parts.AddFeature<LevelBuilderFeature>(27);
    parts.AddComponents<LeavePopupView>();
}

}  // namespace vantrel

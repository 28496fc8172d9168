#include "game/lobby/wing.h"

#include "framework/client/parts.h"
#include "game/lobby/settings/settings_feature.h"

namespace vantrel {

void OpenSettings(Parts& parts) {
    parts.AddFeature<SettingsFeature>(3);
    parts.AddComponents<SettingsView>();
}

}  // namespace vantrel

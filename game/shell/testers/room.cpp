/*
 * Adds the testers' two features to the game's parts, together with the view components that their
 * panel is made of.
 */
#include "framework/client/parts.h"
#include "game/shell/testers/debug_view.h"
#include "game/shell/testers/tester_commands_feature.h"
#include "game/shell/testers/testers_feature.h"
#include "game/shell/wing.h"

namespace vantrel {

void OpenTesters(Parts& parts) {
    parts.AddFeature<TestersFeature>();
    parts.AddFeature<TesterCommandsFeature>();
    parts.AddComponents<DebugView, TesterButton, VibrationDebuggerView>();
}

}  // namespace vantrel

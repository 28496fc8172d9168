#pragma once

#include "framework/core/feature_resolver.h"
#include "game/ground/debug/tester_commands.h"
#include "game/shell/testers/debug_view.h"

namespace vantrel {

class Preferences;

/// Puts the testers' panel over all screens, and knows the commands that concern the whole game. Players'
/// builds have neither.
class TestersFeature : public BaseFeature, public ITesterCommands {
public:
    explicit TestersFeature(Preferences& preferences) : _preferences(preferences) {}

    /// Acts as if the player had seen every explanation, at level 50.
    void SkipTutorial();
    std::vector<TesterCommand> Commands() override;
    void Dispose() override;

protected:
    void Initialize() override;

private:
    Preferences& _preferences;
    Ref<DebugView> _debugView;
};

}  // namespace vantrel

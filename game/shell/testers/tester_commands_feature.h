#pragma once

#include <string>
#include <vector>

#include "framework/core/feature_resolver.h"
#include "game/ground/debug/tester_commands.h"

namespace vantrel {

/// Runs testers' commands, which it finds in all features. Players' builds know none.
class TesterCommandsFeature : public BaseFeature {
public:
    std::vector<TesterCommand> All() const;
    /// Runs a command. Gives what went wrong, or nothing when it is done. Nearly all of them change the
    /// player's record, so that none is run before there is one.
    std::string Run(const std::string& line) const;
};

}  // namespace vantrel

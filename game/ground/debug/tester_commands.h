#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/core/feature_resolver.h"

namespace vantrel {

/// A command that a tester types, such as "add_coins 500".
struct TesterCommand {
    std::string name;
    std::string help;
    std::function<void(const std::string& argument)> run;  ///< throws for one that makes no sense
};

/// The whole number that an argument is. Throws for anything else.
int NumberIn(const std::string& argument);

/// A feature with commands for testers. It needs nothing but this interface for them to be known.
class ITesterCommands {
public:
    virtual ~ITesterCommands() = default;
    virtual std::vector<TesterCommand> Commands() = 0;
};

/// Runs testers' commands, which it finds in all features. Players' builds know none.
class TesterCommandsFeature : public BaseFeature {
public:
    std::vector<TesterCommand> All() const;
    /// Runs a command. Gives what went wrong, or nothing when it is done.
    std::string Run(const std::string& line) const;
};

}  // namespace vantrel

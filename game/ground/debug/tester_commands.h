#pragma once

#include <functional>
#include <string>
#include <vector>

namespace vantrel {

/// A command that a tester types, such as "add_coins 500".
struct TesterCommand {
    std::string name;
    std::string help;
    /// Runs the command. Throws `std::domain_error` for a word that the command doesn't know, and whatever
    /// else when it fails.
    std::function<void(const std::string& argument)> run;
};

/// The whole number that an argument begins with. Throws for anything else.
int NumberIn(const std::string& argument);
float DecimalIn(const std::string& argument);
/// The whole number for a command that knows only some: anything else doesn't exist.
int KnownNumberIn(const std::string& argument);

/// A feature with commands for testers. It needs nothing but this interface for them to be known.
class ITesterCommands {
public:
    virtual ~ITesterCommands() = default;
    virtual std::vector<TesterCommand> Commands() = 0;
};

}  // namespace vantrel

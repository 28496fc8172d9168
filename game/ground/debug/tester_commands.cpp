#include "game/ground/debug/tester_commands.h"

#include <algorithm>

#include "framework/core/config_resolver.h"

namespace vantrel {

int NumberIn(const std::string& argument) {
    size_t end = 0;
    const int number = std::stoi(argument, &end);
    if (end != argument.size()) throw std::invalid_argument(argument);
    return number;
}

std::vector<TesterCommand> TesterCommandsFeature::All() const {
    std::vector<TesterCommand> commands;
    if (Configs()->Environment() == Environment::production) return commands;
    for (ITesterCommands* feature : Features()->All<ITesterCommands>()) {
        for (TesterCommand& command : feature->Commands()) commands.push_back(std::move(command));
    }
    return commands;
}

std::string TesterCommandsFeature::Run(const std::string& line) const {
    const size_t blank = std::min(line.find(' '), line.size());
    const std::string name = line.substr(0, blank), argument = line.substr(std::min(blank + 1, line.size()));
    const auto commands = All();
    const auto found = std::find_if(commands.begin(), commands.end(),
                                    [&](const TesterCommand& command) { return command.name == name; });
    if (found == commands.end()) return line + " doesn't exist!";
    try {
        found->run(argument);
        return {};
    } catch (const std::exception&) {
        return line + " failed!";
    }
}

}  // namespace vantrel

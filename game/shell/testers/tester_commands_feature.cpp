/*
 * Gathers the commands of the features that offer some and runs the one that a typed line names.
 * Run trims the line, splits off its first word, picks a command by that word and passes it the
 * rest. Outcomes come back as text, empty for success, so that no std::exception from a command
 * reaches the caller.
 */
#include "game/shell/testers/tester_commands_feature.h"

#include <algorithm>
#include <stdexcept>

#include "framework/core/config_resolver.h"
#include "framework/core/debugger.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

std::vector<TesterCommand> TesterCommandsFeature::All() const {
    std::vector<TesterCommand> commands;
    if (!Configs()->IsForTesters()) return commands;
    for (ITesterCommands* feature : Features()->All<ITesterCommands>()) {
        for (TesterCommand& command : feature->Commands()) commands.push_back(std::move(command));
    }
    return commands;
}

std::string TesterCommandsFeature::Run(const std::string& line) const {
    if (!GetFeature<UserStateFeature>()->UserStateData()) return "Nobody has signed in yet!";
    // A phone's keyboard leaves a blank behind each word.
    const std::string words = line.substr(0, line.find_last_not_of(' ') + 1);
    // With a single word find gives npos, which min turns into the length: "add" yields the name
    // "add" and an empty argument.
    const size_t blank = std::min(words.find(' '), words.size());
    const std::string name = words.substr(0, blank),
                      argument = words.substr(std::min(blank + 1, words.size()));
    const auto commands = All();
    // Whoever types quickly leaves something in front: the longest name that the first word holds counts.
    const auto rank = [&](const TesterCommand& command) {
        // In "add_much" both "add" (rank 3) and "add_much" (rank 8) are found, so the longer wins;
        // 0 means no match.
        return name.find(command.name) == std::string::npos ? 0 : command.name.size();
    };
    const auto found =
        std::ranges::max_element(commands, [&](const auto& a, const auto& b) { return rank(a) < rank(b); });
    // An empty list gives end(), which must be ruled out before it is dereferenced.
    if (found == commands.end() || rank(*found) == 0) return line + " doesn't exist!";
    try {
        found->run(argument);
        return {};
    } catch (const std::domain_error&) {  // the command has no such word
        return line + " doesn't exist!";
    } catch (const std::exception& error) {
        Debugger::LogException(error, line);
        return line + " failed!";
    }
}

}  // namespace vantrel

#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

#include "apps/game/session.h"

namespace vantrel {

/// A path as the shell takes it, whatever its folders are called.
inline std::string Quoted(const std::filesystem::path& path) {
    std::string quoted = "'";
    for (const char c : path.string()) quoted += c == '\'' ? "'\\''" : std::string(1, c);
    return quoted + "'";
}

/// Lets a script play the game as a player starts it, with the settings of tests and with further `options`
/// as on the command line. It must come to its end.
inline void PlayScript(const std::filesystem::path& data, const std::string& script,
                       const std::string& options = {}) {
    const std::filesystem::path file = data.string() + ".drive";
    std::ofstream(file) << script;
    const std::string command = "apps/game/game --data " + Quoted(data) + " --drive " + Quoted(file) +
                                " --seed 3 --served " + Quoted(SourceFolder() / "apps/game/served.json") +
                                " " + options;
    EXPECT_EQ(std::system(command.c_str()), 0) << command << "\n" << script;
}

}  // namespace vantrel

#pragma once

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

#include "apps/game/session.h"

namespace vantrel {

/// Lets a script play the game as a player starts it, with further `options` as on the command line. It must
/// come to its end.
inline void PlayScript(const std::filesystem::path& data, const std::string& script,
                       const std::string& options = {}) {
    const std::string folder = data, file = folder + ".drive";
    std::ofstream(file) << script;
    const std::string command = "apps/game/game --data '" + folder + "' --drive '" + file +
                                "' --seed 3 --served '" + SourceFolder().string() +
                                "/apps/game/served.json' " + options;
    EXPECT_EQ(std::system(command.c_str()), 0) << command << "\n" << script;
}

}  // namespace vantrel

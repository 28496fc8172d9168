#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/clock.h"
#include "engine/base/math.h"
#include "framework/core/environment.h"
#include "standin/game_server.h"
#include "standin/social_server.h"

namespace vantrel {

/// The options of the command line.
struct Options {
    std::filesystem::path data;     ///< where the game keeps what must last
    std::filesystem::path drive;    ///< a script that plays
    std::filesystem::path picture;  ///< where the picture of a view goes
    std::filesystem::path content;  ///< what its own server hands out, as the packer has published it
    std::filesystem::path served;   ///< settings of their own for scripts and tests; see served.json
    GameServer::Trouble trouble{};  ///< of the game's own server
    SocialServer::Answer social{};  ///< what the friends network is told in the player's place
    std::string view;
    std::optional<std::string> views;        ///< those of a folder, empty for all
    std::optional<std::string> edit;         ///< a level for the level editor, empty for the first one
    std::string server;                      ///< an address; the game brings its own when there is none
    std::optional<Environment> environment;  ///< in place of the build's
    std::optional<UtcTime> date;             ///< in place of the device's, for a script
    std::optional<uint64_t> seed;            ///< of all chance; none leaves it to the game
    Vec2i size;
    bool isImpatient = false;  ///< the player of a script
    bool isHelpWanted = false;
    std::vector<std::string> all;  ///< as they were given

    /// The reminder that is due, for the process that a timer of the system starts.
    std::string remind;
    /// Whether a drive script plays in this process; see driver.h.
    bool isDriven = false;
};

/// Reads the words of a command line. False, with a sentence, for an option that does not exist or lacks its
/// value.
bool ReadOptions(std::vector<std::string> words, Options& options, std::string& error);

/// A date as the option takes it.
std::string WriteDate(UtcTime date);

extern const char* const HelpText;

}  // namespace vantrel

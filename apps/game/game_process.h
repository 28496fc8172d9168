#pragma once

#include <cstdio>
#include <string>

#include <sys/types.h>

namespace vantrel {

struct Options;

/// The game in a process of its own, with a line to it and one back.
class GameProcess {
public:
    // The last answers of a game that was told to die, by the script's "kill", with the date, and "doom".
    static constexpr const char *Killed = "killed", *Doomed = "doomed";

    GameProcess(const Options& options, const std::string& program);
    ~GameProcess() { End(); }
    GameProcess(const GameProcess&) = delete;

    /// The game's answer to a line; empty when the process has ended by itself.
    std::string Ask(const std::string& line);
    /// Lets the game end, as when its window is closed. False when it has crashed on the way.
    bool End();

private:
    std::string Answer();

    pid_t _process = 0;
    FILE *_to = nullptr, *_from = nullptr;
};

}  // namespace vantrel

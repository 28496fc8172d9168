#pragma once

#include <cstdio>
#include <functional>
#include <string>

#include <sys/types.h>

namespace vantrel {

/// The game in a process of its own, with a pipe to it and one back.
class GameProcess {
public:
    // The last answers of a game that was told to die, by the script's "kill", with the date, and "doom".
    static constexpr const char *Killed = "killed", *Doomed = "doomed";

    /// `play` runs in the new process, and gives its exit code. It finds everything loaded, which takes
    /// longer than the game's own start.
    explicit GameProcess(const std::function<int()>& play);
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

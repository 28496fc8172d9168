#include "apps/game/game_process.h"

#include <cstdlib>
#include <stdexcept>
#include <utility>

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

namespace vantrel {

GameProcess::GameProcess(const std::function<int()>& play) {
    int toGame[2], fromGame[2];
    if (pipe2(toGame, O_CLOEXEC) != 0 || pipe2(fromGame, O_CLOEXEC) != 0)
        throw std::runtime_error("no pipes");
    std::fflush(nullptr);  // or both would write what waits here
    _process = fork();
    if (_process == 0) {
        dup2(toGame[0], STDIN_FILENO);
        dup2(fromGame[1], STDOUT_FILENO);
        // Or the game would never hear that its script has ended.
        for (const int end : {toGame[0], toGame[1], fromGame[0], fromGame[1]}) close(end);
        std::exit(play());
    }
    close(toGame[0]);
    close(fromGame[1]);
    _to = fdopen(toGame[1], "w");
    _from = fdopen(fromGame[0], "r");
}

std::string GameProcess::Ask(const std::string& line) {
    std::fprintf(_to, "%s\n", line.c_str());
    std::fflush(_to);
    return Answer();
}

std::string GameProcess::Answer() {
    std::string answer;
    for (int c = std::fgetc(_from); c != EOF && c != '\n'; c = std::fgetc(_from))
        answer += static_cast<char>(c);
    return answer;
}

bool GameProcess::End() {
    if (!_to) return true;
    std::fclose(std::exchange(_to, nullptr));  // the game ends when nobody speaks to it any more
    const bool isDoomed = Answer() == Doomed;
    std::fclose(_from);
    int status = 0;
    waitpid(_process, &status, 0);
    return isDoomed || status == 0;
}

}  // namespace vantrel

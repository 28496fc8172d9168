#include "apps/game/game_process.h"

#include <stdexcept>
#include <utility>
#include <vector>

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include "apps/game/options.h"

namespace vantrel {

GameProcess::GameProcess(const Options& options, const std::string& program) {
    int toGame[2], fromGame[2];
    // Closed in every other game that starts now, or none of them would ever hear that its script has ended.
    if (pipe2(toGame, O_CLOEXEC) != 0 || pipe2(fromGame, O_CLOEXEC) != 0)
        throw std::runtime_error("no pipes");
    // Ready before the fork: another thread may hold the memory's lock, and the child would wait for ever.
    std::vector<std::string> arguments{program, "--driven"};
    arguments.insert(arguments.end(), options.all.begin(), options.all.end());
    std::vector<char*> pointers;
    for (std::string& argument : arguments) pointers.push_back(argument.data());
    pointers.push_back(nullptr);
    _process = fork();
    if (_process == 0) {
        dup2(toGame[0], STDIN_FILENO);
        dup2(fromGame[1], STDOUT_FILENO);
        execvp(pointers[0], pointers.data());
        _exit(127);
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

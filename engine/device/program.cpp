#include "engine/device/program.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <utility>

#include "engine/base/log.h"

namespace vantrel {

static const std::filesystem::path StartedFrom = [] {
    std::error_code error;
    return std::filesystem::canonical("/proc/self/exe", error);
}();

const std::filesystem::path& OwnProgram() { return StartedFrom; }

Program::Program(std::vector<std::string> words) {
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) return;
    _output = ends[0];
    fcntl(_output, F_SETFL, O_NONBLOCK);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    const int error =
        posix_spawnp(&_process, arguments.front(), &actions, nullptr, arguments.data(), environ);
    if (error != 0) {
        _process = 0;
        LogWarning("can't start " + words.front() + ": " + std::strerror(error));
    }
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);
}

Program::~Program() {
    if (_output >= 0) close(_output);
    // The system keeps an entry for each program that has ended, until somebody asks how.
    static std::vector<int> left;
    if (_process) left.push_back(_process);
    std::erase_if(left, [](int process) { return waitpid(process, nullptr, WNOHANG) != 0; });
}

bool Program::IsRunning() {
    if (_process && waitpid(_process, nullptr, WNOHANG) != 0) _process = 0;
    return _process != 0;
}

int Program::Wait() {
    int status = 0;
    if (!_process || waitpid(std::exchange(_process, 0), &status, 0) < 0) return 127;
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

void Program::Interrupt() {
    if (IsRunning()) kill(_process, SIGINT);
}

const std::string& Program::Output() {
    char bytes[256];
    for (ssize_t count; _output >= 0 && (count = read(_output, bytes, sizeof bytes)) > 0;)
        _printed.append(bytes, static_cast<size_t>(count));
    return _printed;
}

}  // namespace vantrel

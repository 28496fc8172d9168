/*
 * Starts another program without a shell, gathers what it prints through a pipe, and collects its
 * exit status. `_process` is zero whenever there is nothing to wait for or to signal, and the
 * other methods go by that. Nothing reads the pipe in the background: `Output` takes what has
 * arrived when it is called.
 */
#include "engine/device/child_process.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <utility>

#include "engine/base/log.h"

namespace vantrel {

// Runs while the program's static objects are set up. With an error code, a failure gives an empty
// path instead of an exception.
static const std::filesystem::path StartedFrom = [] {
    std::error_code error;
    return std::filesystem::canonical("/proc/self/exe", error);
}();

const std::filesystem::path& OwnProgram() { return StartedFrom; }

ChildProcess::ChildProcess(std::vector<std::string> arguments) {
    std::vector<char*> argv;
    for (std::string& argument : arguments) argv.push_back(argument.data());
    argv.push_back(nullptr);
    int ends[2];
    // No started program inherits either end; the copy that `adddup2` makes as standard output
    // stays open in the child.
    if (pipe2(ends, O_CLOEXEC) != 0) return;
    _output = ends[0];
    // Only the reading end doesn't block, so `Output` never waits for the child.
    fcntl(_output, F_SETFL, O_NONBLOCK);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    const int error = posix_spawnp(&_process, argv.front(), &actions, nullptr, argv.data(), environ);
    if (error != 0) {
        _process = 0;
        LogWarning("can't start " + arguments.front() + ": " + std::strerror(error));
    }
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);
}

ChildProcess::~ChildProcess() {
    if (_output >= 0) close(_output);
    // A process that has ended stays a zombie until somebody waits for it.
    static std::vector<int> left;
    if (_process) left.push_back(_process);
    std::erase_if(left, [](int process) { return waitpid(process, nullptr, WNOHANG) != 0; });
}

bool ChildProcess::IsRunning() {
    // Zero means that the child still runs. Otherwise its number is dropped at once, as the system
    // may give it to another process.
    if (_process && waitpid(_process, nullptr, WNOHANG) != 0) _process = 0;
    return _process != 0;
}

int ChildProcess::Wait() {
    int status = 0;
    if (!_process || waitpid(std::exchange(_process, 0), &status, 0) < 0) return 127;
    // A program ended by SIGINT, signal 2, gives 130.
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

void ChildProcess::Interrupt() {
    if (IsRunning()) kill(_process, SIGINT);
}

const std::string& ChildProcess::Output() {
    char bytes[256];
    for (ssize_t count; _output >= 0 && (count = read(_output, bytes, sizeof bytes)) > 0;)
        _printed.append(bytes, static_cast<size_t>(count));
    return _printed;
}

}  // namespace vantrel

#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace vantrel {

/// The file of this program. It is found at the start and never looked for again: once an update has put a
/// new file in its place, the system names only the old one, which is gone.
const std::filesystem::path& OwnProgram();

/// Another program of this machine. It gets its arguments as they are, since no shell reads them, and goes on
/// when this object ends.
class ChildProcess {
public:
    /// Starts the program; the first argument is its name. If that fails, the log says why.
    explicit ChildProcess(std::vector<std::string> arguments);
    ~ChildProcess();
    ChildProcess(const ChildProcess&) = delete;

    bool IsRunning();
    /// Waits for the end, and gives the program's exit code as a shell would: 127 if it did not start.
    int Wait();
    /// Asks the program to end, as Ctrl+C would.
    void Interrupt();
    /// What the program has printed so far.
    const std::string& Output();

private:
    int _process = 0, _output = -1;
    std::string _printed;
};

}  // namespace vantrel

#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace vantrel {

/// The file of this program. It is found at the start and never looked for again: once an update has put a
/// new file in its place, the system names only the old one, which is gone.
const std::filesystem::path& OwnProgram();

/// Another program of this machine. It gets its words as they are, since no shell reads them, and goes on
/// when this object ends.
class Program {
public:
    /// Starts the program; the first word is its name. Without such a program there is a line in the log.
    explicit Program(std::vector<std::string> words);
    ~Program();
    Program(const Program&) = delete;

    bool IsRunning();
    /// Waits for the end, and gives the program's exit code as a shell would: 127 if there is no such
    /// program.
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

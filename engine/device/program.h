#pragma once

#include <string>
#include <vector>

namespace vantrel {

/// Another program of this machine. It gets its words as they are, since no shell reads them, and goes on
/// when this object ends.
class Program {
public:
    /// Starts the program; the first word is its name. Without such a program there is a line in the log.
    explicit Program(std::vector<std::string> words);
    ~Program();
    Program(const Program&) = delete;

    bool IsRunning();
    void Wait();
    /// Asks the program to end, as Ctrl+C would.
    void Interrupt();
    /// What the program has printed so far.
    const std::string& Output();

private:
    int _process = 0, _output = -1;
    std::string _printed;
};

}  // namespace vantrel

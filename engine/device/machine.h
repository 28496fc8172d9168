#pragma once

#include <cstddef>
#include <string>

namespace vantrel {

// Facts about the machine, for reports.

std::string ProcessorName();
int ProcessorMegahertz();  ///< 0 when the system does not tell
std::string MachineName();

/// What the program has asked the system for, in bytes.
struct MemoryUse {
    size_t reserved = 0, used = 0, free = 0;
};
MemoryUse ReadMemoryUse();

}  // namespace vantrel

#pragma once

#include <cstddef>
#include <string>

#include "engine/base/math.h"

namespace vantrel {

// Facts about the machine, for reports.

std::string ProcessorName();
int ProcessorMegahertz();  ///< 0 when the system does not tell
std::string DeviceName();

float GetDPI();
/// Whether a screen is larger than a hand, and not as long as a phone.
bool IsTablet(Vec2 pixels, float dotsPerInch);

/// What the program has asked the system for, in bytes.
struct MemoryUse {
    size_t totalReservedMemory = 0, used = 0, totalUnusedReservedMemory = 0;
    size_t tempAllocatorSize = 0;  ///< kept ready for small things that are soon freed
};
MemoryUse ReadMemoryUse();

}  // namespace vantrel

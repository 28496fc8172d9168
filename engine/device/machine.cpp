#include "engine/device/machine.h"

#include <malloc.h>
#include <SDL.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <fstream>

namespace vantrel {

namespace {

/// What stands behind the name in the system's list of processors; empty when it is not there.
std::string InProcessorList(const std::string& name) {
    std::ifstream file("/proc/cpuinfo");
    for (std::string line; std::getline(file, line);) {
        const size_t colon = line.find(": ");
        if (line.starts_with(name) && colon != std::string::npos) return line.substr(colon + 2);
    }
    return {};
}

}  // namespace

std::string ProcessorName() { return InProcessorList("model name"); }
int ProcessorMegahertz() { return std::atoi(InProcessorList("cpu MHz").c_str()); }

std::string DeviceName() {
    char name[256] = "";
    gethostname(name, sizeof name - 1);
    return name;
}

float GetDPI() {
    float dots = 0;
    return SDL_GetDisplayDPI(0, &dots, nullptr, nullptr) == 0 && dots > 0 ? dots : 96;
}

bool IsTablet(Vec2 pixels, float dotsPerInch) {
    const auto [shorter, longer] = std::minmax(pixels.x, pixels.y);
    return std::hypot(longer, shorter) / dotsPerInch > 6.5f && longer < 2 * shorter;
}

MemoryUse ReadMemoryUse() {
    const auto info = mallinfo2();
    return {info.arena + info.hblkhd, info.uordblks + info.hblkhd, info.fordblks, info.fsmblks};
}

}  // namespace vantrel

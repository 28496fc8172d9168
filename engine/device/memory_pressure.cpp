#include "engine/device/memory_pressure.h"

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

#include <string_view>

namespace vantrel {

MemoryPressure::MemoryPressure() {
    _file = open("/proc/pressure/memory", O_RDWR | O_NONBLOCK | O_CLOEXEC);
    // Tells when some process has waited for memory for 0.4 of 2 seconds. Shorter spans need special rights.
    constexpr std::string_view trigger("some 400000 2000000", 20);  // with the zero at its end
    if (_file < 0 || write(_file, trigger.data(), trigger.size()) > 0) return;
    close(_file);
    _file = -1;
}

MemoryPressure::~MemoryPressure() {
    if (_file >= 0) close(_file);
}

bool MemoryPressure::HasRisen() const {
    pollfd trigger{.fd = _file, .events = POLLPRI, .revents = 0};
    return _file >= 0 && poll(&trigger, 1, 0) > 0 && (trigger.revents & POLLPRI);
}

}  // namespace vantrel

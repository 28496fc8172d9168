#pragma once

#include <string>
#include <vector>

namespace vantrel {

/// Forgets the oldest of the letters, orders or contests that were paid. They are remembered by name, so that
/// none is paid twice: as long as the server names them, and through the next hundred, since its list may be
/// late and name them again.
template <class IsNamed>
void ForgetOldest(std::vector<std::string>& paid, const IsNamed& isNamed) {
    constexpr size_t kept = 100;
    for (auto oldest = paid.begin(); paid.size() > kept && oldest != paid.end();)
        oldest = isNamed(*oldest) ? oldest + 1 : paid.erase(oldest);
}

}  // namespace vantrel

#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace vantrel {

struct NetworkUtils {
    /// The first address (IPv4) that belongs to this machine's name.
    static std::optional<std::string> IP();
    /// Whether nobody on the way can read or change what travels to and from this address: it is encrypted,
    /// or stays on this machine.
    static bool IsSecure(std::string_view address);
    /// Whether a request should fail now, for developers who want this to happen at the given rate, up to 1.
    static bool SimulatesFailure(float rate);
};

}  // namespace vantrel

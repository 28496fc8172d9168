#pragma once

#include <charconv>

#include "framework/core/result.h"

namespace vantrel {

/// A version as one number, such as `DeviceService::ClientVersion` writes it.
inline ResultOf<int> GetVersionCode(const std::string& version) {
    int code = 0;
    const char* end = version.data() + version.size();
    const auto [rest, error] = std::from_chars(version.data(), end, code);
    if (error == std::errc() && rest == end) return ResultOf<int>(code);
    return ResultOf<int>::Failure("Failed parsing version code: " + version);
}

}  // namespace vantrel

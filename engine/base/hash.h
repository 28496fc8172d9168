#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace vantrel {

/// FNV-1a.
constexpr uint64_t Hash64(std::string_view bytes, uint64_t seed = 0xcbf29ce484222325) {
    for (const char byte : bytes) seed = (seed ^ static_cast<uint8_t>(byte)) * 0x100000001b3;
    return seed;
}

/// The content's hash, 32 hexadecimal digits. A checksum against truncated and mixed-up files, not against
/// forgery.
inline std::string ContentHash(std::string_view bytes) {
    uint64_t first = Hash64({}), second = 0x9E3779B97F4A7C15;
    for (const char byte : bytes) {  // side by side, for large files
        first = Hash64({&byte, 1}, first);
        second = Hash64({&byte, 1}, second);
    }
    std::string text;
    for (const uint64_t hash : {first, second}) {
        for (int shift = 60; shift >= 0; shift -= 4) text += "0123456789abcdef"[hash >> shift & 15];
    }
    return text;
}

}  // namespace vantrel

#pragma once

#include <cstdint>
#include <string_view>

namespace vantrel {

/// Takes the next character off the text, which must not be empty. Broken bytes count as one unknown
/// character each.
inline uint32_t NextCharacter(std::string_view& text) {
    constexpr uint32_t Unknown = 0xFFFD;
    const auto byte = [&](size_t i) { return static_cast<uint8_t>(text[i]); };
    const uint8_t first = byte(0);
    const size_t length = first < 0x80       ? 1
                          : first >> 5 == 6  ? 2
                          : first >> 4 == 14 ? 3
                          : first >> 3 == 30 ? 4
                                             : 0;
    if (length == 0 || length > text.size()) {
        text.remove_prefix(1);
        return Unknown;
    }
    uint32_t character = length == 1 ? first : first & (0x7f >> length);
    for (size_t i = 1; i < length; ++i) {
        if (byte(i) >> 6 != 2) {
            text.remove_prefix(1);
            return Unknown;
        }
        character = character << 6 | (byte(i) & 0x3f);
    }
    text.remove_prefix(length);
    return character;
}

}  // namespace vantrel

#pragma once

#include <cctype>
#include <string>
#include <string_view>

namespace vantrel {

/// The text in small letters. Letters beyond A to Z stay as they are.
inline std::string LowerCase(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    return lower;
}

}  // namespace vantrel

#include "game/people/profile/user_name.h"

#include <algorithm>

namespace vantrel {

namespace {

bool IsAllowed(char c) {
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == ' ' ||
           c == '_' || c == '-';
}

/// The accented letters from À to ÿ begin with the same byte; × and ÷ stand among them.
bool IsAccented(std::string_view character) {
    const auto second = character.size() > 1 ? static_cast<unsigned char>(character[1]) : 0;
    return character[0] == '\xC3' && second >= 0x80 && second <= 0xBF && second != 0x97 && second != 0xB7;
}

}  // namespace

std::string Trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n";
    const size_t begin = text.find_first_not_of(blanks);
    if (begin == std::string_view::npos) return {};
    return std::string(text.substr(begin, text.find_last_not_of(blanks) - begin + 1));
}

bool IsNameValid(std::string_view name) {
    if (LengthOf(name) < 2) return false;
    while (!name.empty()) {
        const size_t bytes = IsAccented(name) ? 2 : 1;
        if (bytes == 1 && !IsAllowed(name[0])) return false;
        name.remove_prefix(bytes);
    }
    return true;
}

size_t LengthOf(std::string_view text) {
    return static_cast<size_t>(std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; }));
}

}  // namespace vantrel

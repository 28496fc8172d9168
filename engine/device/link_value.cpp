#include "engine/device/link_value.h"

#include <algorithm>
#include <charconv>

namespace vantrel {

std::string PercentDecoded(std::string_view part) {
    std::string text;
    for (size_t i = 0; i < part.size(); ++i) {
        unsigned char byte = 0;
        const std::string_view digits = part[i] == '%' ? part.substr(i + 1, 2) : std::string_view();
        if (digits.size() == 2 &&
            std::from_chars(digits.data(), digits.data() + 2, byte, 16).ptr == digits.data() + 2) {
            text += static_cast<char>(byte);
            i += 2;
        } else {
            text += part[i];
        }
    }
    return text;
}

/// In a query string a "+" is a space, too.
static std::string Decoded(std::string text) {
    std::ranges::replace(text, '+', ' ');
    return PercentDecoded(text);
}

bool IsDeepLink(std::string_view address) {
    constexpr size_t longest = 2048;
    return address.starts_with(GameScheme) && address.size() <= longest &&
           std::ranges::none_of(address, [](unsigned char c) { return c < ' ' || c == 127; });
}

std::vector<std::pair<std::string, std::string>> QueryValues(std::string_view address) {
    address = address.substr(0, address.find('#'));
    std::vector<std::pair<std::string, std::string>> values;
    // Split before decoding: a value may hold a "&" of its own.
    for (size_t start = address.find('?'); start < address.size();) {
        const size_t end = std::min(address.find('&', start + 1), address.size());
        const std::string_view pair = address.substr(start + 1, end - start - 1);
        if (const size_t equals = pair.find('='); equals != std::string_view::npos)
            values.emplace_back(Decoded(std::string(pair.substr(0, equals))),
                                Decoded(std::string(pair.substr(equals + 1))));
        start = end;
    }
    return values;
}

std::string LinkValue(std::string_view address, std::string_view name) {
    std::string joined;
    for (const auto& [key, value] : QueryValues(address)) {
        if (key != name) continue;
        if (!joined.empty()) joined += ',';
        joined += value;
    }
    if (!joined.empty()) return joined;
    // Some programs encode the whole link once more when they pass it on.
    const std::string decoded = Decoded(std::string(address));
    return decoded == address ? "" : LinkValue(decoded, name);
}

}  // namespace vantrel

#include "engine/device/link_value.h"

#include <algorithm>
#include <charconv>

namespace vantrel {

namespace {

std::string Decoded(std::string_view text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned char byte = 0;
        const std::string_view digits = text[i] == '%' ? text.substr(i + 1, 2) : std::string_view();
        if (digits.size() == 2 &&
            std::from_chars(digits.data(), digits.data() + 2, byte, 16).ptr == digits.data() + 2) {
            decoded += static_cast<char>(byte);
            i += 2;
        } else {
            decoded += text[i] == '+' ? ' ' : text[i];
        }
    }
    return decoded;
}

}  // namespace

std::string LinkValue(std::string_view address, std::string_view name) {
    address = address.substr(0, address.find('#'));
    const size_t question = address.find('?');
    std::string values;
    // Split before decoding: a value may hold a "&" of its own.
    for (size_t start = question; start < address.size();) {
        const size_t end = std::min(address.find('&', start + 1), address.size());
        const std::string_view pair = address.substr(start + 1, end - start - 1);
        const size_t equals = std::min(pair.find('='), pair.size());
        if (equals < pair.size() && Decoded(pair.substr(0, equals)) == name) {
            if (!values.empty()) values += ',';
            values += Decoded(pair.substr(equals + 1));
        }
        start = end;
    }
    return values;
}

}  // namespace vantrel

#include "engine/text/number_format.h"

#include <charconv>
#include <cmath>

namespace vantrel {

std::string WithThousands(int64_t number) {
    std::string digits = std::to_string(number);
    const size_t first = number < 0 ? 1 : 0;
    for (size_t i = digits.size(); i > first + 3;) digits.insert(i -= 3, 1, ',');
    return digits;
}

std::string FixedDecimals(double number, int digits) {
    char text[64];
    const auto [end, failure] = std::to_chars(text, text + sizeof text, number, std::chars_format::fixed, digits);
    return failure == std::errc() ? std::string(text, end) : "0";
}

std::string TwoDigits(int64_t number) {
    const std::string digits = std::to_string(std::abs(number));
    return (number < 0 ? "-" : "") + (digits.size() < 2 ? "0" + digits : digits);
}

std::string FillPlaces(std::string_view format, std::span<const std::string> values) {
    std::string text;
    while (!format.empty()) {
        size_t index = 0;
        const size_t end = format[0] == '{' ? format.find('}') : std::string_view::npos;
        if (end != std::string_view::npos) {
            const auto [stop, failure] = std::from_chars(format.data() + 1, format.data() + end, index);
            if (failure == std::errc() && stop == format.data() + end && index < values.size()) {
                text += values[index];
                format.remove_prefix(end + 1);
                continue;
            }
        }
        text += format[0];
        format.remove_prefix(1);
    }
    return text;
}

}  // namespace vantrel

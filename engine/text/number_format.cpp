/*
 * Writes numbers with fixed decimals or English ordinal endings, and puts values into the numbered
 * places of a text.
 */
#include "engine/text/number_format.h"

#include <charconv>
#include <cstdlib>

namespace vantrel {

std::string FixedDecimals(double number, int digits) {
    constexpr size_t LongestWhole = 320;
    // The largest double has 309 digits before the point, so 320 also leaves room for the sign and
    // the point.
    std::string text(LongestWhole + static_cast<size_t>(digits), ' ');
    text.resize(static_cast<size_t>(
        std::to_chars(text.data(), text.data() + text.size(), number, std::chars_format::fixed, digits).ptr -
        text.data()));
    return text;
}

std::string DisplayWithSuffix(int64_t number) {
    // The remainder is taken before abs, so even the smallest int64_t does not overflow. For 112
    // the last two digits are 12, which gives "th" in spite of the 2.
    const int64_t last = std::abs(number % 10), lastTwo = std::abs(number % 100);
    const bool isTeen = lastTwo >= 11 && lastTwo <= 13;
    return std::to_string(number) + (isTeen || last > 3 || last == 0 ? "th"
                                     : last == 1                     ? "st"
                                     : last == 2                     ? "nd"
                                                                     : "rd");
}

std::string FillPlaces(std::string_view format, std::span<const std::string> values) {
    std::string text;
    while (!format.empty()) {
        size_t index = 0;
        const size_t end = format[0] == '{' ? format.find('}') : std::string_view::npos;
        if (end != std::string_view::npos) {
            const auto [stop, failure] = std::from_chars(format.data() + 1, format.data() + end, index);
            // The number must reach right up to the brace, so "{1x}" stays. On failure one
            // character is copied and the search goes on behind it: "{{0}" with the value "a"
            // becomes "{a".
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

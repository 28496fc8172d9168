#pragma once

#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

namespace vantrel {

// Numbers as texts. They never follow the device's language.

std::string FixedDecimals(double number, int digits);  ///< 3.10; halves go to the even neighbour

std::string DisplayWithSuffix(int64_t number);  ///< 1st, 22nd, 112th

/// Puts the values in place of "{0}", "{1}" …; a place without a value stays as it is, and values are never
/// searched for places themselves.
std::string FillPlaces(std::string_view format, std::span<const std::string> values);
inline std::string FillPlaces(std::string_view format, std::initializer_list<std::string> values) {
    return FillPlaces(format, std::span(values.begin(), values.size()));
}

}  // namespace vantrel

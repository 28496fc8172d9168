#pragma once

#include <string>
#include <string_view>

namespace vantrel {

/// One name out of "first, second, third", counted from 0.
constexpr std::string_view NameInList(std::string_view names, int index) {
    for (; index > 0; --index) names.remove_prefix(names.find(',') + 2);
    return names.substr(0, names.find(','));
}

}  // namespace vantrel

/// Defines an enumeration whose members' names go to a server: `NameOf(value)` gives them. These lists are
/// too long for BOOST_DESCRIBE_ENUM.
#define VANTREL_EVENT_NAMES(Type, ...)                            \
    enum class Type { __VA_ARGS__ };                              \
    constexpr std::string_view NameOf(Type event) {               \
        return NameInList(#__VA_ARGS__, static_cast<int>(event)); \
    }

#pragma once

#include <string_view>

namespace vantrel {

/// The class's own name without its namespaces, as content files write it: "PopupServiceConfig".
template <class T>
constexpr std::string_view TypeName() {
    std::string_view text = __PRETTY_FUNCTION__;  // "… TypeName() [with T = vantrel::Thing; …]"
    text.remove_prefix(text.find("T = ") + 4);
    text = text.substr(0, text.find_first_of(";]"));
    const size_t arguments = text.find('<');
    const size_t scope = text.rfind("::", arguments);
    return scope == std::string_view::npos ? text : text.substr(scope + 2);
}

}  // namespace vantrel

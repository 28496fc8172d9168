/*
 * Turns a runtime type into a short readable name, and falls back to the raw name when it cannot
 * be demangled.
 */
#include "framework/core/class_name.h"

#include <cxxabi.h>

#include <cstdlib>

namespace vantrel {

std::string ClassName(const std::type_info& type) {
    int status = 0;
    char* readable = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
    std::string name = readable ? readable : type.name();
    // The demangler allocates with malloc, so the buffer has to be freed here; for null this does
    // nothing.
    std::free(readable);
    // The search starts at the first '<', so scopes inside template arguments do not count:
    // `a::Box<b::Item>` gives `Box<b::Item>`.
    const size_t scope = name.rfind("::", name.find('<'));
    return scope == std::string::npos ? name : name.substr(scope + 2);
}

}  // namespace vantrel

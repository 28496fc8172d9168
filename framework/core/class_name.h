#pragma once

#include <string>
#include <typeinfo>

namespace vantrel {

/// Name of a class without its namespaces, for logs.
std::string ClassName(const std::type_info& type);

/// Of the object itself, not of the base through which it is seen.
template <class T>
std::string ClassName(const T& object) {
    return ClassName(typeid(object));
}

}  // namespace vantrel

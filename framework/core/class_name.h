#pragma once

#include <string>
#include <typeinfo>

namespace vantrel {

/// The name of a class without its namespaces, for logs.
std::string ClassName(const std::type_info& type);

/// The name of the object's own class, not of the base through which it is seen.
template <class T>
std::string ClassName(const T& object) {
    return ClassName(typeid(object));
}

}  // namespace vantrel

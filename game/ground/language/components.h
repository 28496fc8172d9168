/*
 * Declares the function that adds language component classes to a caller's list.
 */
#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddLanguageComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

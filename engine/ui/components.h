/*
 * Declares the call that adds the interface's component classes to a list.
 */
#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddUiComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

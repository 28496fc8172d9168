/*
 * Declares a function that takes a list of component classes to change; pointers need no more than
 * the forward declaration.
 */
#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddCollectionComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

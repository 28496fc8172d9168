/*
 * Declares one function that takes a changeable list of component classes.
 */
#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddSalesComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

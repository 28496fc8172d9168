/*
 * Declares how the support windows' component classes get into a list.
 */
#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddSupportComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

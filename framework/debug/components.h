#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddDebugComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

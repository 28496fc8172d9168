#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddRushComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddStreakComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

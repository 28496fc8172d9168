#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddDailyComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

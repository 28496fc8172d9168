#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddGardenComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

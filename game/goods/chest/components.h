#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddChestComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

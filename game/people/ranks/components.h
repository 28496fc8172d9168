#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddRanksComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

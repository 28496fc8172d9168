#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddRunComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddTextComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddPlayComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

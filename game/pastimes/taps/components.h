#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddTapsComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

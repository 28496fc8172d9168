#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddBoostComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

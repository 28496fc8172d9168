#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddProfileComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

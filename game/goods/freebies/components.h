#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddFreebiesComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

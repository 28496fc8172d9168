#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddNoticesComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

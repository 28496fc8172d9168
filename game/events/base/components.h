#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddEventsComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

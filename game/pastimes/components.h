#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddPastimesComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

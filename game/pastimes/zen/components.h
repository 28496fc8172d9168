#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddZenComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

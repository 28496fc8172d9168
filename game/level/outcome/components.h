#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddOutcomeComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

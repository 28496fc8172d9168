#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddQuestComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

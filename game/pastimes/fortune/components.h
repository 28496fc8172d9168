#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddFortuneComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

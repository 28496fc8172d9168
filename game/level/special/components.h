#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddSpecialTilesComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

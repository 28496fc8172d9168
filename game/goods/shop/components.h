#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddShopComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddRenderComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

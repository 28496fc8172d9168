#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddFrameworkUiComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

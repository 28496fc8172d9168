#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddPopupComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

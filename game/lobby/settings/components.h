#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddSettingsComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

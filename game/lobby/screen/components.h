#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddLobbyComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

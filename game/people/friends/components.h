#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddFriendsComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

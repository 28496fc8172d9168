#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddCookieComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

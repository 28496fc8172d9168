#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddCalendarComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

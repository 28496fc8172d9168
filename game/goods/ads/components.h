#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddAdsComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

/*
 * Offers one call that appends the effect component classes to a list.
 */
#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddEffectComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

/*
 * Declares how animation components join a list of component classes, held by pointer.
 */
#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddAnimationComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

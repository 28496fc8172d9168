/*
 * Declares the chat's component registration; ComponentClass can stay incomplete, as only pointers
 * appear.
 */
#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddChatComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

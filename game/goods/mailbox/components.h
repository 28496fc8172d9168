/*
 * Declares the function that takes the mailbox's list of component classes.
 */
#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddMailboxComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

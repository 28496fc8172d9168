#pragma once

#include <vector>

namespace vantrel {

struct ComponentClass;

void AddMenuComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel

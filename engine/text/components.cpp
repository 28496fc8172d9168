#include "engine/text/components.h"

#include "engine/text/label.h"

namespace vantrel {

void AddTextComponents(std::vector<const ComponentClass*>& classes) { classes.push_back(&ClassOf<Label>()); }

}  // namespace vantrel

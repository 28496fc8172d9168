#include "engine/animation/components.h"

#include "engine/animation/animator.h"

namespace vantrel {

void AddAnimationComponents(std::vector<const ComponentClass*>& classes) { classes.push_back(&ClassOf<Animator>()); }

}  // namespace vantrel

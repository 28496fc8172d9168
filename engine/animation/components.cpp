/*
 * Appends the classes of ClipPlayer and Animator to the caller's list, keeping its contents.
 */
#include "engine/animation/components.h"

#include "engine/animation/animator.h"

namespace vantrel {

void AddAnimationComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<ClipPlayer>(), &ClassOf<Animator>()});
}

}  // namespace vantrel

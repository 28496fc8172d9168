#include "game/special/components.h"

#include "game/special/ftue_feature.h"

namespace vantrel {

void AddSpecialTilesComponents(std::vector<const ComponentClass*>& classes) {
    classes.push_back(&ClassOf<UnlockNewMechanicsView>());
}

}  // namespace vantrel

/*
 * Adds the chest popup's view to the component classes handed in.
 */
#include "game/chest/components.h"

#include "game/chest/chest_popup.h"

namespace vantrel {

void AddChestComponents(std::vector<const ComponentClass*>& classes) {
    classes.push_back(&ClassOf<ChestPopupView>());
}

}  // namespace vantrel

#include "game/goods/chest/components.h"

#include "game/goods/chest/chest_popup.h"

namespace vantrel {

void AddChestComponents(std::vector<const ComponentClass*>& classes) {
    classes.push_back(&ClassOf<ChestPopupView>());
}

}  // namespace vantrel

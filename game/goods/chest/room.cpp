#include "game/goods/wing.h"

#include "framework/client/parts.h"
#include "game/goods/chest/chest_item_feature.h"
#include "game/goods/chest/chest_popup.h"

namespace vantrel {

void OpenChest(Parts& parts) {
    parts.AddFeature<ChestItemFeature>(57);
    parts.AddComponents<ChestPopupView>();
}

}  // namespace vantrel

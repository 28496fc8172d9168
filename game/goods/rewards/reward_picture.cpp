#include "game/goods/rewards/reward_picture.h"

#include "game/goods/rewards/chest_skin.h"
#include "game/ground/items/item_kinds.h"

namespace vantrel {

const char* PictureOf(const Items& reward) {
    if (reward.HasChest()) return ChestSkinOf(reward._chests.front()._skin).closed;
    for (const ItemKind& kind : ItemKinds()) {
        if (kind.AmountIn(reward) > 0) return kind.icon;
    }
    return "icon_gift";
}

}  // namespace vantrel

/*
 * Picks one sprite name: the first chest's closed icon, else the first kind present, else a gift.
 */
#include "game/goods/rewards/reward_picture.h"

#include "game/goods/rewards/chest_skins.h"
#include "game/ground/items/item_kinds.h"

namespace vantrel {

std::string PictureOf(const Items& reward) {
    if (reward.HasChest()) return ChestSkinOf(reward._chests.front()._skin).IconClosed;
    // The order of ItemKinds decides, not the amounts.
    for (const ItemKind& kind : ItemKinds()) {
        if (kind.AmountIn(reward) > 0) return kind.icon;
    }
    return "icon_gift";
}

}  // namespace vantrel

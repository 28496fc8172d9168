#include "game/level/play/reward_tile.h"

#include "game/ground/items/item_kinds.h"
#include "game/level/levels/gameplay_level.h"

namespace vantrel {

Items RewardOf(const GameplayTileData& tile) {
    if (tile.SpecialTileType != SpecialTileType::Reward) return {};
    switch (static_cast<RewardTileType>(tile.IconIndex)) {
        case RewardTileType::Coin:
            return Some(ItemType::Coins);
        case RewardTileType::Flower:
            return Some(ItemType::Clovers);
        case RewardTileType::Heart:
            return Some(ItemType::Lives);
        default:
            return {};
    }
}

}  // namespace vantrel

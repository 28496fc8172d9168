/*
 * Numbers the icons from 1 through the scene list and then the enabled event sets, and looks them
 * up again. Pictures are found by position, not by the stored number, so Initialize comes first,
 * and neither the lists nor the enabled flags may change after it.
 */
#include "game/level/deal/tile_icons.h"

#include <algorithm>

namespace vantrel {

void GameplayTileIconsConfig::Initialize() {
    constexpr TileType last = 150;
    TileType next = 1;
    const auto number = [&](std::vector<TileTypeImagePair>& pairs) {
        // Cuts off what would pass 150: after 140 scene icons, an event with 20 keeps 10, numbered
        // 141 to 150.
        pairs.resize(std::min(pairs.size(), static_cast<size_t>(last + 1 - next)));
        for (TileTypeImagePair& pair : pairs) pair.Type = next++;
    };
    number(tileIconScenePairs);
    for (SpecialEventTilesConfig& event : _specialEventTilesConfigs) {
        if (event._enabled) number(event._tileTypeImagePairs);
    }
}

const std::string& GameplayTileIconsConfig::GetImageForTileType(TileType type) const {
    static const std::string none;
    if (type < 1) return none;
    size_t index = static_cast<size_t>(type) - 1;
    if (index < tileIconScenePairs.size()) return tileIconScenePairs[index].Sprite;
    index -= tileIconScenePairs.size();
    for (const SpecialEventTilesConfig& event : _specialEventTilesConfigs) {
        // Skips the same sets as the numbering, or all later types would shift. With 140 scene
        // icons, type 143 leaves index 2 here.
        if (!event._enabled) continue;
        if (index < event._tileTypeImagePairs.size()) return event._tileTypeImagePairs[index].Sprite;
        index -= event._tileTypeImagePairs.size();
    }
    return none;
}

std::vector<TileTypeImagePair> GameplayTileIconsConfig::GetTilesForScene(int sceneId) const {
    std::vector<TileTypeImagePair> found;
    std::ranges::copy_if(tileIconScenePairs, std::back_inserter(found),
                         [&](const TileTypeImagePair& pair) { return pair.SceneId == sceneId; });
    return found;
}

std::vector<TileTypeImagePair> GameplayTileIconsConfig::GetTilesPoolForScene(int sceneId) const {
    std::vector<TileTypeImagePair> found;
    std::ranges::copy_if(tileIconScenePairs, std::back_inserter(found),
                         [&](const TileTypeImagePair& pair) { return pair.SceneId < sceneId; });
    return found;
}

}  // namespace vantrel

#pragma once

#include <string>
#include <vector>

#include "game/level/levels/gameplay_level.h"

namespace vantrel {

enum class TileColor { Undefined, Colorful, White, Blue, Green, Yellow, Orange, Red, Pink, Purple, Brown };
BOOST_DESCRIBE_ENUM(TileColor, Undefined, Colorful, White, Blue, Green, Yellow, Orange, Red, Pink, Purple,
                    Brown)

struct TileTypeImagePair {
    std::string Sprite;
    vantrel::TileColor TileColor{};
    int SceneId = 0;    ///< the garden that it belongs to
    TileType Type = 0;  ///< its place in the list, from 1

    static constexpr FieldNote fieldNotes[] = {{"Type", NotStored}};
};
BOOST_DESCRIBE_STRUCT(TileTypeImagePair, (), (Sprite, TileColor, SceneId, Type))

/// Icons that are dealt as long as an event runs. A disabled set takes no numbers.
struct SpecialEventTilesConfig {
    bool _enabled = false;
    int _tilesAmount = 0;  ///< how many of them a level gets
    std::vector<TileTypeImagePair> _tileTypeImagePairs;
};
BOOST_DESCRIBE_STRUCT(SpecialEventTilesConfig, (), (_enabled, _tilesAmount, _tileTypeImagePairs))

/// All icons that tiles can show. The order of the lists gives them their numbers.
struct GameplayTileIconsConfig {
    std::vector<TileTypeImagePair> tileIconScenePairs;
    std::vector<SpecialEventTilesConfig> _specialEventTilesConfigs;

    /// Gives the icons their numbers. Only 150 of them are dealt.
    void Initialize();
    /// The picture of a type, empty for one without an icon.
    const std::string& GetImageForTileType(TileType type) const;
    std::vector<TileTypeImagePair> GetTilesForScene(int sceneId) const;
    /// The icons of earlier gardens.
    std::vector<TileTypeImagePair> GetTilesPoolForScene(int sceneId) const;
};
BOOST_DESCRIBE_STRUCT(GameplayTileIconsConfig, (), (tileIconScenePairs, _specialEventTilesConfigs))

}  // namespace vantrel

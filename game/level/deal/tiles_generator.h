#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/level/deal/tile_icons.h"

namespace vantrel {

class Random;

/// How many pairs of halves a board gets that has at least so many plain tiles.
struct YinYangTilesAmount {
    int _normalTiles = 0, _yinYangPairs = 0;
};

/// Deals the icons of a level, each in threes, so that the board can be cleared.
///
/// Icons come from the player's current garden first, then from the earlier ones. What the level's designer
/// has marked shares an icon that nothing else on the board shows.
class RandomTilesGenerator {
public:
    struct Rules {
        vantrel::GameType GameType = GameType::Default;
        int SceneId = 1;
        std::vector<std::string> Sprites;  ///< to deal these and no others, if there are enough of them
        std::optional<TileTypeImagePair> CollectorTile;  ///< the one that an event collects
        bool IsWaterEnabled = false;
    };

    RandomTilesGenerator(const GameplayTileIconsConfig& icons, Random& random)
        : _icons(icons), _random(random) {}

    void GenerateTilesForLevel(GameplayLevel& level, const Rules& rules);

    /// Turns plain tiles of one board into pairs that match each other. To be done before the deal; false
    /// when no board has room for them.
    bool TryGenerateYinYangTiles(GameplayLevel& level, const std::vector<YinYangTilesAmount>& amounts);

private:
    std::vector<TileTypeImagePair> ChooseIcons(size_t size, size_t fewestKinds, const Rules& rules);
    std::vector<TileType> PrepareLevelTileTypesPool(size_t size, size_t fewestKinds, const Rules& rules);
    void AddElementsFromList(size_t count, std::vector<TileTypeImagePair>& source,
                             std::vector<TileTypeImagePair>& chosen);
    void GenerateTilesForBoard(GameplayBoard& board, const std::vector<TileType>& pool, bool isWaterEnabled);
    void LetSomeSwitch(const GameplayBoard& board);
    void DealTheRest(GameplayBoard& board, const std::vector<TilePtr>& tiles,
                     const std::vector<TileType>& types, std::map<int, TileType>& groups);
    size_t HangCurtains(GameplayBoard& board, std::map<int, TileType>& groups,
                        const std::vector<TileType>& types, std::vector<TileType>& dealt,
                        std::vector<TilePtr>& free);
    void DealWater(const std::vector<TilePtr>& tiles, const GameplayBoard& board, TileType water, int count);
    bool PrepareYinYang(GameplayBoard& board, const std::vector<YinYangTilesAmount>& amounts);

    const GameplayTileIconsConfig& _icons;
    Random& _random;
};

}  // namespace vantrel

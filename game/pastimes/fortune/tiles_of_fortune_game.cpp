#include "game/pastimes/fortune/tiles_of_fortune_game.h"

#include <algorithm>

#include "engine/base/random.h"

namespace vantrel {

TilesOfFortuneGame::TilesOfFortuneGame(const std::vector<TilesOfFortuneTileSet>& sets, size_t tilesCount,
                                       int requiredTiles, Random& random)
    : _requiredTiles(requiredTiles) {
    for (const TilesOfFortuneTileSet& set : sets) {
        for (int i = 0; i < set.AppearCount; ++i) _tiles.push_back({set.Type});
    }
    for (size_t i = 0; !sets.empty() && _tiles.size() < tilesCount; ++i)
        _tiles.push_back({sets[i % sets.size()].Type});
    random.Shuffle(_tiles);
    if (_tiles.size() > tilesCount) _tiles.erase(_tiles.begin() + static_cast<int>(tilesCount), _tiles.end());
}

bool TilesOfFortuneGame::Flip(size_t tile) {
    if (_winner || tile >= _tiles.size() || std::exchange(_tiles[tile].isFlipped, true)) return false;
    const TilesOfFortuneRewardType type = _tiles[tile].type;
    const auto open = std::ranges::count_if(
        _tiles, [type](const Tile& other) { return other.isFlipped && other.type == type; });
    if (open == _requiredTiles) _winner = type;
    return true;
}

}  // namespace vantrel

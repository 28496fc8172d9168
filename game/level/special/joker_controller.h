#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

class ChainController;

/// A joker becomes the tile that its neighbours in the rack wait for. Those that nobody needed go in the end.
class JokerController : public TileFamily {
public:
    JokerController(const PlayedBoard& field, ChainController& chains);

    void OnTaken(const GameplayTileData& taken, const std::vector<TilePtr>& open) override;

private:
    void Reveal(TileItemView& joker);
    void RemoveDuplicate(TileType type);
    void DiscardTheLast();

    ChainController& _chains;
};

}  // namespace vantrel

#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Bamboo, which ties a tile to the board. Each tile that leaves beside it breaks a rod.
class ChainController : public TileFamily {
public:
    explicit ChainController(const PlayedBoard& field);

    void OnTaken(const Move& move) override;
    void OnOpened(const Move& move) override { OnTaken(move); }

private:
    /// Breaks the last chains when nothing else is left to be done, and nothing is on its way any more.
    void LookAround();
    /// Shows that the chains of these tiles are weaker now, or gone.
    void Show(const std::vector<TilePtr>& changed);

    bool _isLooking = false;
};

}  // namespace vantrel

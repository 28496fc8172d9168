#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Chains that tie tiles to the board; players and the editor see bamboo. Each tile that leaves beside one
/// breaks a link.
class ChainController : public TileFamily {
public:
    explicit ChainController(const PlayedBoard& field);

    void Initialize() override { LookAround(); }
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

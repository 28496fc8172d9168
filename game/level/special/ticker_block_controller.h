#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Night tiles and lanterns. Night lies on a part of the board. With every move, a firefly comes to its
/// lantern; when there are enough of them, the night goes.
class TickerBlockController : public TileFamily {
public:
    using TileFamily::TileFamily;

    void Initialize() override;
    void OnTaken(const Move& move) override;
    void OnOpened(const Move& move) override { OnTaken(move); }

private:
    void FlyEffect(Vec3 from, TileItemView& clock, int left);
    void ShowCounter(TileItemView& clock, int left);
    void PlayLocksAnimation(const std::vector<TilePtr>& group);
    void DestroyTickerBlock(const std::vector<TilePtr>& group);
};

}  // namespace vantrel

#pragma once

#include "game/level/special/carrier_tile_view.h"
#include "game/level/special/tile_family.h"

namespace vantrel {

/// Belts and escalators carry tiles of their own. The rules move these in their data; here each one goes
/// where its data say, and a carrier that has carried its last tile says goodbye.
class CarrierController : public TileFamily {
public:
    using TileFamily::TileFamily;

    void Initialize() override;
    void OnTaken(const Move& move) override;
    void OnTurned(const Move& move) override { OnTaken(move); }

private:
    struct Carrier {
        TilePtr tile;
        std::vector<int> shown;  ///< what it carried when we last looked
        double restTime = 0;     ///< when those that are left have moved up
    };

    void RepositionTiles(Carrier& carrier);
    void CoverFinger();
    void SlideUnder(TileItemView& tile, const EscalatorTileView& escalator);
    void PlayDestroyAnimation(TileItemView& carrier);

    std::vector<Carrier> _carriers;
    Subscription _changes;
};

}  // namespace vantrel

#pragma once

#include "engine/scene/links.h"
#include "game/level/play/tile_item_view.h"
#include "game/level/special/carrier_tile_view.h"

namespace vantrel {

/// The belt under the tiles, as long as its tile: slats that run on between two rollers.
class ConveyorTileView : public CarrierTileView, public SpecialTileItemView {
public:
    void SetTile(const TilePtr& tile, const IconSource&) override;

    /// Runs on by the length of a tile.
    void Run();

private:
    Ref<SceneObject> _conveyorBackground;  ///< moves, and is seen only within its parent
    Ref<SceneObject> _slats, _roller;

    BOOST_DESCRIBE_CLASS(ConveyorTileView, (CarrierTileView), (), (), (_conveyorBackground, _slats, _roller))
};

}  // namespace vantrel

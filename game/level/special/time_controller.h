#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Clocks: three that match win time, where there is a countdown.
class TimeController : public TileFamily {
public:
    explicit TimeController(const PlayedBoard& field) : TileFamily(field) {
        Listen(_field.rack.OnItemsMatched, [this](TileItemView& matched) {
            if (matched.Data()->SpecialTileType == SpecialTileType::Time) _field.onAddTime();
        });
    }
};

}  // namespace vantrel

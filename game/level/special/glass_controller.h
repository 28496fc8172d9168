#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Glass lies on other tiles and breaks at a touch. That is no move.
class GlassController : public TileFamily {
public:
    using TileFamily::TileFamily;

    bool OnTap(TileItemView& tile) override {
        constexpr float breakTime = 0.3f;
        const GameplayTileData& data = *tile.Data();
        if (data.SpecialTileType != SpecialTileType::Glass || data.HasLockedEffect()) return false;
        tile.TweenMove = true;
        PlaySound("sfx_stone");
        Vibrate(VibrationTarget::SpecialTileProcess);
        for (auto* part : tile.Object().GetAllBelow<SpriteRenderer>()) Animations().Fade(*part, 0, breakTime);
        Animations().Scale(tile.Object(), 1.3f, breakTime)->SetEase(Ease::OutQuad);
        Dismiss({tile.Data()}, breakTime);
        return true;
    }
};

}  // namespace vantrel

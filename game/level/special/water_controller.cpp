#include "game/level/special/water_controller.h"

#include <algorithm>

#include "framework/core/feature_resolver.h"
#include "framework/core/running_services.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/special/move_rules.h"

namespace vantrel {

WaterController::WaterController(const PlayedBoard& field)
    : TileFamily(field), _goldTiles(*_field.board.Object().Parent()->GetBelow<GoldTilesView>()) {}

void WaterController::Initialize() {
    const auto& tiles = Tiles().Tiles();
    _collected = 0;
    _goldTiles->Initialize(
        static_cast<int>(std::count_if(tiles.begin(), tiles.end(), [](const TilePtr& tile) {
            return tile->HasEffect(SpecialTileEffect::Water);
        })));
}

void WaterController::OnTaken(const GameplayTileData& taken, const std::vector<TilePtr>& open) {
    constexpr float splashTime = 0.3f;
    if (taken.HasEffect(SpecialTileEffect::Water)) {
        PlaySound("sfx_water_drop");
        _goldTiles->UpdateGoldenCount(++_collected);
        if (auto* features = RunningServices::Find<FeatureResolver>())
            ++features->Resolve<GameplayFeature>()->CollectedWaterTiles;
    }
    for (const TilePtr& tile : ProcessWaterTiles(open)) {
        TileItemView& view = ViewOf(tile);
        if (!tile->HasEffect(SpecialTileEffect::Water)) {
            view.ShedLooks();
        } else if (SceneObject* water = view.Look(SpecialTileEffect::Water)) {
            TileItemView::SetVariation(*water, tile->WaterSteps - 1);
            Animations().PunchScale(*water, {0.04f, 0.08f}, splashTime);
        }
    }
}

}  // namespace vantrel

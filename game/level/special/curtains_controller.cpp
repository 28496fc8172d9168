#include "game/level/special/curtains_controller.h"

#include "game/level/special/curtains_tile_view.h"
#include "game/level/special/special_rules.h"

namespace vantrel {

CurtainsController::CurtainsController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.rack.OnItemsMatched, [this](TileItemView& matched) {
        if (!matched.Data()->IsPlain()) return;
        for (const TilePtr& tile : Tiles().Tiles()) {
            if (tile->SpecialTileType == SpecialTileType::Curtains)
                TryRemoveTileType(_field.board.ViewOf(*tile), matched.Data()->TileType);
        }
    });
}

void CurtainsController::TryRemoveTileType(TileItemView& curtain, TileType matched) {
    constexpr float patience = 0.1f;
    SceneObject* look = curtain.GetTileEffect(SpecialTileType::Curtains);
    auto* cloth = look ? look->Get<CurtainsTileView>() : nullptr;
    if (!cloth || !ShowsIcon(*curtain.Data(), matched)) return;
    if (cloth->IsRolling()) {  // one after the other
        Animations().DelayedCall(&curtain, patience, Later(curtain, [this, matched](TileItemView& tile) {
            TryRemoveTileType(tile, matched);
        }));
        return;
    }
    Vibrate(VibrationTarget::CurtainClose);
    PlaySound("sfx_page_swipe");
    cloth->RemoveTileType(matched, Later(curtain, [this, cloth, matched](TileItemView& tile) {
                              DecreaseCurtain(*tile.Data(), matched);
                              if (tile.Data()->CurtainIconIndices.empty()) {
                                  tile.Object().SetActive(false);
                                  return _field.board.LetGo({tile.Data()});
                              }
                              tile.Object().SetLocalPosition(tile.CalculatePositionOnGrid());
                              tile.ShowState();
                              cloth->SetupCurtainIcons(_field.board.Icons());
                              Tiles().RecalculateExposed();
                              _field.board.OnChanged.Raise();
                          }));
}

}  // namespace vantrel

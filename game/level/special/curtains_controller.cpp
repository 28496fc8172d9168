#include "game/level/special/curtains_controller.h"

#include "game/level/special/curtains_tile_view.h"
#include "game/level/special/special_rules.h"

namespace vantrel {

CurtainsController::CurtainsController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.rack.OnItemsMatched, [this](TileItemView& matched) {
        if (!matched.Data()->IsPlain()) return;
        for (const TilePtr& tile : Tiles().Tiles()) {
            if (tile->SpecialTileType == SpecialTileType::Curtains)
                TryRollUp(_field.board.ViewOf(*tile), matched.Data()->TileType);
        }
    });
}

void CurtainsController::TryRollUp(TileItemView& curtain, TileType matched) {
    constexpr float patience = 0.1f;
    SceneObject* look = curtain.Look(SpecialTileType::Curtains);
    auto* cloth = look ? look->Get<CurtainsTileView>() : nullptr;
    if (!cloth || !ShowsIcon(*curtain.Data(), matched)) return;
    if (cloth->IsRolling()) {  // one after the other
        Animations().DelayedCall(&curtain, patience, Later(curtain, [this, matched](TileItemView& tile) {
            TryRollUp(tile, matched);
        }));
        return;
    }
    Vibrate(VibrationTarget::CurtainClose);
    PlaySound("sfx_page_swipe");
    cloth->RollUp(matched, Later(curtain, [this, cloth, matched](TileItemView& tile) {
                      RollUp(*tile.Data(), matched);
                      if (tile.Data()->CurtainIconIndices.empty()) {
                          tile.Object().SetActive(false);
                          return _field.board.LetGo({tile.Data()});
                      }
                      tile.Object().SetLocalPosition(tile.PlaceOnBoard());
                      tile.ShowState();
                      cloth->Hang();
                      Tiles().RecalculateExposed();
                      _field.board.OnChanged.Raise();
                  }));
}

}  // namespace vantrel

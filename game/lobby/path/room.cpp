#include "game/lobby/wing.h"

#include "framework/client/parts.h"
#include "game/lobby/path/tile_meta_game_feature.h"
#include "game/lobby/path/tile_meta_game_popup.h"

namespace vantrel {

void OpenPath(Parts& parts) {
    parts.AddFeature<TileMetaGameFeature>();
    parts.AddComponents<MetaGameRewardView, TileMetaGamePopupView, TileMetaGameRewardPopupView>();
}

}  // namespace vantrel

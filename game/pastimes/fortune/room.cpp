#include "game/pastimes/wing.h"

#include "framework/client/parts.h"
#include "game/pastimes/fortune/tiles_of_fortune_feature.h"
#include "game/pastimes/fortune/tiles_of_fortune_popup.h"

namespace vantrel {

void OpenFortune(Parts& parts) {
    parts.AddFeature<TilesOfFortuneFeature>(35);
    parts.AddComponents<TilesOfFortuneTileView, TilesOfFortuneTileSetPayout, TilesOfFortunePopupView,
                        TilesOfFortuneIconView>();
}

}  // namespace vantrel

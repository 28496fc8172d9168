#include "game/pastimes/wing.h"

#include "framework/client/parts.h"
#include "game/pastimes/rush/coin_rush_collect_view.h"
#include "game/pastimes/rush/coin_rush_feature.h"

namespace vantrel {

void OpenRush(Parts& parts) {
    parts.AddFeature<CoinRushFeature>(50);
    parts.AddComponents<CoinRushCollectView>();
}

}  // namespace vantrel

#include "game/level/wing.h"

#include "framework/client/parts.h"
#include "game/level/boost/zen_boost_feature.h"
#include "game/level/boost/zen_boost_views.h"

namespace vantrel {

void OpenBoost(Parts& parts) {
    parts.AddFeature<ZenBoostFeature>(19);
    parts.AddComponents<ZenBoostPopupView, ZenBoostInfoPopup, ZenBoostProgressView>();
}

}  // namespace vantrel

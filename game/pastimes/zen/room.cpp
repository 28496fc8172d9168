#include "game/pastimes/wing.h"

#include "framework/client/parts.h"
#include "game/pastimes/zen/zen_zone_feature.h"
#include "game/pastimes/zen/zen_zone_info_button.h"
#include "game/pastimes/zen/zen_zone_popups.h"

namespace vantrel {

void OpenZen(Parts& parts) {
    parts.AddFeature<ZenZoneFeature>(33);
    parts.AddComponents<ZenZoneInfoPopupView, ZenZoneIconView, ZenZoneInfoButtonView>();
}

}  // namespace vantrel

#include "game/goods/wing.h"

#include "framework/client/parts.h"
#include "game/goods/freebies/daily_freebies_feature.h"
#include "game/goods/freebies/freebies_popup.h"

namespace vantrel {

void OpenFreebies(Parts& parts) {
    parts.AddFeature<DailyFreebiesFeature>(25);
    parts.AddComponents<FreebiePackView, FreebiesPopupView, FreebiesButtonView>();
}

}  // namespace vantrel

#include "game/goods/wing.h"

#include "framework/client/parts.h"
#include "game/goods/freebies/daily_freebies_feature.h"
#include "game/goods/freebies/freebies_popup.h"
#include "game/goods/freebies/infinite_lives_offer.h"

namespace vantrel {

void OpenFreebies(Parts& parts) {
    parts.AddFeature<DailyFreebiesFeature>(25);
    parts.AddFeature<InfiniteLivesOffer>();
    parts.AddComponents<FreebiePackView, FreebiesPopupView, FreebiesButtonView, InfiniteLivesAdPopupView>();
}

}  // namespace vantrel

#include "game/people/wing.h"

#include "framework/client/parts.h"
#include "game/people/support/contact_us_feature.h"
#include "game/people/support/contact_us_popup.h"
#include "game/people/support/like_us_feature.h"
#include "game/people/support/rate_us_feature.h"
#include "game/people/support/rate_us_popup.h"

namespace vantrel {

void OpenSupport(Parts& parts) {
    parts.AddFeature<ContactUsFeature>(2);
    parts.AddFeature<RateUsFeature>(30);
    parts.AddFeature<LikeUsFeature>(52);
    parts.AddComponents<ContactUsView, ContactUsMessageView, RateUsPopupView, RateUsFeedbackPopupView>();
}

}  // namespace vantrel

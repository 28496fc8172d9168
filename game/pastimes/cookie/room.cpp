#include "game/pastimes/wing.h"

#include "framework/client/parts.h"
#include "game/pastimes/cookie/fortune_cookie_feature.h"
#include "game/pastimes/cookie/fortune_cookie_popup.h"

namespace vantrel {

void OpenCookie(Parts& parts) {
    parts.AddFeature<FortuneCookieFeature>(41);
    parts.AddComponents<FortuneCookieView, CalloutBubble, FortuneCookieCat, FortuneCookieRounds,
                        FortuneCookiePopup, FortuneCookieIcon>();
}

}  // namespace vantrel

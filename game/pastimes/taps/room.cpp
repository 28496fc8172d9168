#include "game/pastimes/wing.h"

#include "framework/client/parts.h"
#include "game/pastimes/taps/tap_into_it_challenge_feature.h"
#include "game/pastimes/taps/tap_into_it_popup.h"

namespace vantrel {

void OpenTaps(Parts& parts) {
    parts.AddFeature<TapIntoItChallengeFeature>(23);
    parts.AddComponents<PlayTapIntoItChallengePopupView, TapIntoItChallengeLobbyView, CrownsCounterView>();
}

}  // namespace vantrel

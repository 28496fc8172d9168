/*
 * Stands for a game without advertisements: offers are empty, a rewarded one fails, and an
 * interstitial goes straight on to its callback.
 */
#include "game/ads/ads_feature.h"

namespace vantrel {

const AdPlacementsData& AdsFeature::Offers() const {
    static const AdPlacementsData none;
    return none;
}

void AdsFeature::ShowRewarded(const std::string&, Done onComplete) {
    Report(onComplete, Result::Failure("no advertisement is available"));
}

void AdsFeature::ShowInterstitial(InterstitialPlacement, std::function<void()> onComplete, bool) {
    if (onComplete) onComplete();
}

}  // namespace vantrel

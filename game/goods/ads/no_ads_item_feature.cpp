#include "game/goods/ads/no_ads_item_feature.h"

#include "game/goods/ads/ads_feature.h"

namespace vantrel {

void NoAdsItemFeature::DepositAmount(int64_t amount) {
    GetFeature<AdsFeature>()->AddNoAdsTimeMinutes(amount);
}

}  // namespace vantrel

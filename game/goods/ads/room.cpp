#include "game/goods/wing.h"

#include "engine/runtime/runtime.h"
#include "framework/ads/ad_network.h"
#include "framework/ads/ads_service.h"
#include "framework/client/parts.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/advertisement.h"
#include "game/goods/ads/double_reward_popup.h"
#include "game/goods/ads/garden_ad_network.h"
#include "game/goods/ads/no_ads_item_feature.h"
#include "game/goods/ads/no_ads_popup.h"

namespace vantrel {

void OpenAds(Parts& parts) {
    parts.AddService<IAdNetwork, GardenAdNetwork>(6);
    parts.AddService<AdsService>(6, [](Runtime& runtime, const ServiceResolver&) {
        return std::make_shared<AdsService>(&runtime.input);
    });
    parts.AddFeature<AdsFeature>(29);
    parts.AddFeature<NoAdsItemFeature>(66);
    parts.AddComponents<AdvertisementView, DoubleRewardPopupView, NoAdsAvailablePopupView>();
}

}  // namespace vantrel

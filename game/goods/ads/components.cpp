#include "game/goods/ads/components.h"

#include "game/goods/ads/advertisement.h"
#include "game/goods/ads/double_reward_popup.h"
#include "game/goods/ads/no_ads_popup.h"

namespace vantrel {

void AddAdsComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<AdvertisementView>(), &ClassOf<DoubleRewardPopupView>(),
                                   &ClassOf<NoAdsAvailablePopupView>()});
}

}  // namespace vantrel

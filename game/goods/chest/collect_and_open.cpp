#include "game/goods/chest/collect_and_open.h"

#include "framework/core/running_services.h"
#include "game/goods/chest/chest_item_feature.h"
#include "game/goods/rewards/currency_animation_effect_view.h"

namespace vantrel {

void CollectAndOpen(const Items& reward, const PackageViewV2& cards, const std::function<void()>& pay,
                    std::function<void()> onComplete) {
    auto* chests = RunningServices::Find<FeatureResolver>()->Resolve<ChestItemFeature>();
    CollectReward(reward, cards, pay, [chests, onComplete] { chests->WhenAllAreOpened(onComplete); });
}

}  // namespace vantrel

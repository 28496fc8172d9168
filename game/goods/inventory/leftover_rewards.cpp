#include "game/goods/inventory/leftover_rewards.h"

#include "framework/flow/mono_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

Subscription PayLeftoverRewards(UserStateFeature& user, MonoService& mono, std::function<void()> pay) {
    return user.OnUserStateFetched.Add([&mono, pay = std::move(pay)](UserStateData&) {
        // Everybody must have the record before it changes.
        mono.WaitForUpdateFrames(1, pay);
    });
}

}  // namespace vantrel

#include "game/goods/premium/premium_feature.h"

#include "game/goods/premium/premium_records.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

bool PremiumFeature::WasPurchased() const {
    const UserStateData* user = GetFeature<UserStateFeature>()->UserStateData();
    return user && user->Part<PremiumRecord>().premiumActivated;
}

void PremiumFeature::OnPremiumPurchaseComplete() {
    auto* user = GetFeature<UserStateFeature>();
    user->Part<PremiumRecord>().premiumActivated = true;
    user->SaveUserData();
    OnPremiumPurchased.Raise();
}

}  // namespace vantrel

/*
 * Keeps the premium pass as a flag in the user's record: a completed purchase sets and saves it,
 * and WasPurchased reads it back, giving false while no record is loaded.
 */
#include "game/premium/premium_feature.h"

#include "framework/core/debugger.h"
#include "game/user/user_state_feature.h"

namespace vantrel {

bool PremiumFeature::WasPurchased() const {
    const UserStateData* user = GetFeature<UserStateFeature>()->UserStateData();
    return user && user->premiumActivated;
}

void PremiumFeature::OnPremiumPurchaseComplete(const Result& result) {
    if (result.Canceled()) return;
    if (result.Failed())
        return Debugger::LogError("Error occured trying to purchase premium",
                                  std::to_string(result.ErrorCode()));
    auto* user = GetFeature<UserStateFeature>();
    user->UserStateData()->premiumActivated = true;
    user->SaveUserData();
    // Raised last, so that listeners who ask WasPurchased already get true.
    OnPremiumPurchased.Raise();
}

}  // namespace vantrel

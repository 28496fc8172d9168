#include "game/goods/premium/premium_feature.h"

#include "framework/core/config_resolver.h"
#include "game/goods/premium/premium_records.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

std::string PremiumFeature::ProductId() const {
    return Configs()->GetConfigOrUsual<PremiumFeatureConfig>().ProductId;
}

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

void PremiumFeature::ResetPremium() {
    auto* user = GetFeature<UserStateFeature>();
    user->Part<PremiumRecord>().premiumActivated = false;
    user->SaveUserData();
}

std::vector<TesterCommand> PremiumFeature::Commands() {
    return {{"reset_premium", "takes the premium pass back", [this](const std::string&) { ResetPremium(); }}};
}

}  // namespace vantrel

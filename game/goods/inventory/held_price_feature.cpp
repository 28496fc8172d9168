#include "game/goods/inventory/held_price_feature.h"

#include "framework/flow/mono_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/leftover_rewards.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char HeldPrice[] = "held_price";

}  // namespace

void HeldPriceFeature::Initialize() {
    Keep(PayLeftoverRewards(*GetFeature<UserStateFeature>(), *GetService<MonoService>(),
                            [this] { ReturnPrice(); }));
}

void HeldPriceFeature::Pay(const Items& price, std::function<void()> onUsedUp, std::function<bool()> counts) {
    GetFeature<UserStateFeature>()->SaveTogether([&] {
        GetService<InventoryService>()->Withdraw(price);
        Hold(price, std::move(onUsedUp), std::move(counts));
    });
}

void HeldPriceFeature::Hold(const Items& price, std::function<void()> onUsedUp,
                            std::function<bool()> counts) {
    GiveBack();
    _isHeld = true;
    _onUsedUp = std::move(onUsedUp);
    _counts = std::move(counts);
    if (price.Any()) GetFeature<UserStateFeature>()->AddPendingGrant(HeldPrice, price);
}

void HeldPriceFeature::UseUp() {
    if (_isHeld && _counts && !_counts()) return GiveBack();
    if (!std::exchange(_isHeld, false)) return;
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        user->TakePendingGrant(HeldPrice);
        if (_onUsedUp) _onUsedUp();
    });
}

void HeldPriceFeature::GiveBack() {
    _isHeld = false;
    _onUsedUp = {};
    ReturnPrice();
}

void HeldPriceFeature::ReturnPrice() { GetService<InventoryService>()->DepositPendingGrants(HeldPrice); }

}  // namespace vantrel

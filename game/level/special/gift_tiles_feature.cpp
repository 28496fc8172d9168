#include "game/level/special/gift_tiles_feature.h"

#include "framework/flow/mono_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/special/gift_controller.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void GiftTilesFeature::Initialize() {
    auto* user = GetFeature<UserStateFeature>();
    Listen(user->OnUserStateFetched, [this](UserStateData&) {
        // Everybody must have the record before it changes.
        GetService<MonoService>()->WaitForUpdateFrames(1, [this] { DepositGifts(); });
    });
    // Before the next level begins, at the latest.
    Listen(GetFeature<GameplayFeature>()->OnLevelPrepared, [this](GameplayLevel&) { DepositGifts(); });
}

void GiftTilesFeature::DepositGifts() {
    auto* user = GetFeature<UserStateFeature>();
    while (const auto gift = user->TakePendingGrant(GiftController::Grant))
        GetService<InventoryService>()->Deposit(*gift);
}

}  // namespace vantrel

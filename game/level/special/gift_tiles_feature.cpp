#include "game/level/special/gift_tiles_feature.h"

#include "framework/flow/mono_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/leftover_rewards.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/special/gift_controller.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void GiftTilesFeature::Initialize() {
    Keep(PayLeftoverRewards(*GetFeature<UserStateFeature>(), *GetService<MonoService>(),
                            [this] { DepositGifts(); }));
    // Before the next level begins, at the latest.
    Listen(GetFeature<GameplayFeature>()->OnLevelPrepared, [this](GameplayLevel&) { DepositGifts(); });
}

void GiftTilesFeature::DepositGifts() {
    GetService<InventoryService>()->DepositPendingGrants(GiftController::Grant);
}

}  // namespace vantrel

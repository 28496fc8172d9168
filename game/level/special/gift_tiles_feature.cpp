#include "game/level/special/gift_tiles_feature.h"

#include "framework/flow/mono_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/special/gift_controller.h"
#include "game/level/special/gift_records.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void GiftTilesFeature::Initialize() {
    auto* user = GetFeature<UserStateFeature>();
    Listen(user->OnUserStateFetched, [this](UserStateData&) {
        // Everybody must have the record before it changes.
        GetService<MonoService>()->WaitForUpdateFrames(1, [this] { DepositGifts(); });
    });
    auto* gameplay = GetFeature<GameplayFeature>();
    Listen(gameplay->OnLevelPrepared, [this, user, gameplay](GameplayLevel& level) {
        DepositGifts();
        // Each level offers its gift once.
        if (user->Part<GiftRecord>().lastGiftClaimLevel != gameplay->CurrentLevel()) return;
        for (GameplayBoard& board : level.BoardsList) {
            std::erase_if(board.TilesList,
                          [](const TilePtr& tile) { return tile->SpecialTileType == SpecialTileType::Gift; });
        }
    });
}

void GiftTilesFeature::DepositGifts() {
    auto* user = GetFeature<UserStateFeature>();
    while (const auto gift = user->TakePendingGrant(GiftController::Grant))
        GetService<InventoryService>()->Deposit(*gift);
}

}  // namespace vantrel

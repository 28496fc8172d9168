#pragma once

#include "game/goods/ads/ads_feature.h"
#include "game/goods/chest/chest_item_feature.h"
#include "game/goods/inventory/player_fixture.h"
#include "game/goods/premium/premium_feature.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_feature.h"

namespace vantrel {

/// A player with levels to play, and the chests in which they pay.
class LevelTest : public PlayerTest {
protected:
    LevelTest() {
        Add<LevelFeature>();
        gameplay = &Add<GameplayFeature>();
        Add<AdsFeature>();
        Add<PremiumFeature>();
        Add<ChestItemFeature>();
        Add<YinYangItemFeature>();
        chests = features->Resolve<ChestItemFeature>();
    }

    /// The player's coins, with those that wait in chests.
    static int64_t CoinsOf(const UserStateData& record) {
        int64_t coins = record.currencyData.coins;
        for (const PendingGrant& grant : record.pendingGrants) coins += TotalOf(grant.items._coins);
        return coins;
    }
    int64_t Coins() const { return inventory->GetAmount(ItemType::Coins); }

    ChestItemFeature* chests = nullptr;
    GameplayFeature* gameplay = nullptr;
};

}  // namespace vantrel

#pragma once

#include "game/ads/ads_feature.h"
#include "game/chest/chest_item_feature.h"
#include "game/inventory/player_fixture.h"
#include "game/play/gameplay_feature.h"
#include "game/premium/premium_feature.h"
#include "game/profile/edit_profile_feature.h"
#include "game/progress/level_feature.h"

namespace vantrel {

/// With the levels in which events collect, and the chests in which they pay.
class LiveEventTest : public PlayerTest {
protected:
    LiveEventTest() {
        features->Inject<EditProfileFeature>(std::make_shared<EditProfileFeature>(core.preferences));
        Add<LevelFeature>();
        gameplay = &Add<GameplayFeature>();
        Add<AdsFeature>();
        Add<PremiumFeature>();
        inventory->AddFeature<ChestItemFeature>();
        inventory->AddFeature<YinYangItemFeature>();
        chests = features->Resolve<ChestItemFeature>();
    }

    /// With what waits in chests.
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

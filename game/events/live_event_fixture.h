#pragma once

#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "framework/controllers/controller_factory.h"
#include "framework/popups/popup_service.h"
#include "game/ads/ads_feature.h"
#include "game/chest/chest_item_feature.h"
#include "game/clock/date_time_utils.h"
#include "game/content/game_content_feature.h"
#include "game/inventory/inventory_service.h"
#include "game/play/gameplay_feature.h"
#include "game/premium/premium_feature.h"
#include "game/profile/edit_profile_feature.h"
#include "game/progress/level_feature.h"
#include "game/user/user_state_feature.h"
#include "test_support/core_services.h"

namespace vantrel {

/// A player with 1000 coins at level 20. What is stored is what a killed game would find.
class LiveEventTest : public testing::Test {
protected:
    static constexpr int64_t Day = 86'400'000;

    LiveEventTest() {
        DateTimeUtils::Init(core.hub, "127.0.0.1", 9, {});
        core.Step(3);  // until it is clear that no time server answers
        core.services.Inject<ControllerFactory>(std::make_shared<ControllerFactory>(scene));
        // Popups are asked for and never come, so that the test can press for them.
        core.assets.data["config/Common/PopupServiceConfig"] = "{}";
        core.services.Inject<PopupService>(std::make_shared<PopupService>()).ChangeBlockState(true);
        features = &core.services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
        inventory = &core.services.Inject<InventoryService>(std::make_shared<InventoryService>());
        user = &features->Inject<UserStateFeature>(std::make_shared<UserStateFeature>(core.preferences));
        content = &features->Inject<GameContentFeature>(std::make_shared<GameContentFeature>());
        features->Inject<EditProfileFeature>(std::make_shared<EditProfileFeature>(core.preferences));
        features->Inject<LevelFeature>(std::make_shared<LevelFeature>());
        gameplay = &features->Inject<GameplayFeature>(std::make_shared<GameplayFeature>());
        features->Inject<AdsFeature>(std::make_shared<AdsFeature>());
        features->Inject<PremiumFeature>(std::make_shared<PremiumFeature>());
        inventory->AddFeature<CoinItemFeature>();
        inventory->AddFeature<ChestItemFeature>();
        inventory->AddFeature<YinYangItemFeature>();
        chests = features->Resolve<ChestItemFeature>();
    }
    ~LiveEventTest() override { core.services.DisposeAllServices(); }

    template <class TFeature>
    TFeature* AddEvent() {
        return &features->Inject<TFeature>(std::make_shared<TFeature>());
    }
    void LoadPlayer() {
        features->InitFeatures();
        UserStateData record;
        record.currentLevel = 20;
        record.currencyData.coins = 1000;
        core.preferences.SetText("Vantrel_UserSate", ToJson(record));
        user->LoadUserData({});
    }

    static int64_t Now() { return ToUnixMs(DateTimeUtils::GetUtcNow()); }
    static ItemGameContent CoinReward(int amount) {
        return {.amount = amount, .type = "coin", .variant = {}, .skin = {}, .contents = {}};
    }
    UserStateData Stored() const {
        UserStateData stored;
        EXPECT_TRUE(FromJson(core.preferences.GetText("Vantrel_UserSate"), stored));
        return stored;
    }
    /// With what waits in chests.
    static int64_t CoinsOf(const UserStateData& record) {
        int64_t coins = record.currencyData.coins;
        for (const PendingGrant& grant : record.pendingGrants) coins += TotalOf(grant.items._coins);
        return coins;
    }
    int64_t Coins() const { return inventory->GetAmount(ItemType::Coins); }

    CoreServices core;
    Random random{7};
    Scene scene{Engine{
        .clock = &core.clock, .random = &random, .assets = &core.assets, .preferences = &core.preferences}};
    FeatureResolver* features = nullptr;
    InventoryService* inventory = nullptr;
    ChestItemFeature* chests = nullptr;
    UserStateFeature* user = nullptr;
    GameContentFeature* content = nullptr;
    GameplayFeature* gameplay = nullptr;
};

}  // namespace vantrel

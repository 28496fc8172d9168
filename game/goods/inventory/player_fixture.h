#pragma once

#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "framework/controllers/controller_factory.h"
#include "framework/popups/popup_controller.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/held_price_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"
#include "test_support/core_services.h"

namespace vantrel {

/// A player with 1000 coins, and what every feature around the levels needs. What is stored is what a killed
/// game would find.
class PlayerTest : public testing::Test {
protected:
    static constexpr int64_t Day = 86'400'000;

    explicit PlayerTest(std::filesystem::path file = {}) : core(std::move(file)) {
        DateTimeUtils::Init(core.hub, "127.0.0.1", 9, {});
        core.Step(3);  // until it is clear that no time server answers
        core.services.Inject<ControllerFactory>(std::make_shared<ControllerFactory>(scene));
        // Popups are asked for and never come, so that the test can press for them.
        core.assets.data["config/Common/PopupServiceConfig"] = "{}";
        core.services.Inject<PopupService>(std::make_shared<PopupService>()).ChangeBlockState(true);
        features = &core.services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
        inventory = &core.services.Inject<InventoryService>(std::make_shared<InventoryService>());
        user = &features->Inject<UserStateFeature>(std::make_shared<UserStateFeature>(core.preferences));
        content = &Add<GameContentFeature>();
        Add<CoinItemFeature>();
        heldPrice = &Add<HeldPriceFeature>();
    }
    ~PlayerTest() override { core.services.DisposeAllServices(); }

    template <class TFeature>
    TFeature& Add() {
        return features->Inject<TFeature>(std::make_shared<TFeature>());
    }
    /// Loads the player's record, once all features are there.
    void LoadPlayer() {
        features->InitFeatures();
        UserStateData record;
        record.currentLevel = 30;
        record.currencyData.coins = 1000;
        core.preferences.SetText("Vantrel_UserSate", ToJson(record));
        user->LoadUserData({});
    }

    /// Lets all popups that were asked for come before the player's eyes, and go.
    void SeePopups() {
        auto& popups = *core.services.Resolve<PopupService>();
        const Subscription seen = popups.OnPopupClosed.Add([](PopupControllerCore& popup) {
            if (popup.Seen) popup.Seen();
        });
        popups.CloseAllPopups(PopupCloseCommand::Close);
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
    template <class TPart>
    TPart Stored() const {
        return Stored().Part<TPart>();
    }

    CoreServices core;
    Random random{7};
    ComponentRegistry components;
    ViewFiles views{core.assets, components};  // none: nothing is seen
    Scene scene{Engine{.clock = &core.clock,
                       .random = &random,
                       .assets = &core.assets,
                       .preferences = &core.preferences,
                       .views = &views}};
    FeatureResolver* features = nullptr;
    InventoryService* inventory = nullptr;
    HeldPriceFeature* heldPrice = nullptr;
    UserStateFeature* user = nullptr;
    GameContentFeature* content = nullptr;
};

}  // namespace vantrel

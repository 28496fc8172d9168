#include <gtest/gtest.h>

#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "framework/controllers/controller_factory.h"
#include "framework/popups/popup_service.h"
#include "game/goods/chest/chest_item_feature.h"
#include "game/goods/chest/chest_popup.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/premium/premium_feature.h"
#include "game/player/user/user_state_feature.h"
#include "test_support/core_services.h"

namespace vantrel {
namespace {

/// Remembers what it hears of its chests, over all runs.
struct Giver : BaseFeature, IChestGiver {
    std::string GiverName() const override { return "event"; }
    void OnChestDoubled(const Value&) override { News += "doubled "; }
    void OnChestReceived(const ChestItem& chest, const Value& details, bool isDoubled) override {
        News += std::to_string(TotalOf(chest._items._coins)) + " for " + ToJson(details) +
                (isDoubled ? " doubled " : " ");
    }

    static inline std::string News;
};

/// One run of the game on a record. Popups are asked for and never come, so that the test can press for them.
struct Session {
    explicit Session(const std::string& record) {
        features = &core.services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
        inventory = &core.services.Inject<InventoryService>(std::make_shared<InventoryService>());
        core.services.Inject<ControllerFactory>(std::make_shared<ControllerFactory>(scene));
        core.assets.data["config/Common/PopupServiceConfig"] = "{}";
        core.services.Inject<PopupService>(std::make_shared<PopupService>()).ChangeBlockState(true);
        user = &features->Inject<UserStateFeature>(std::make_shared<UserStateFeature>(core.preferences));
        features->Inject<PremiumFeature>(std::make_shared<PremiumFeature>());
        features->Inject<CoinItemFeature>(std::make_shared<CoinItemFeature>());
        features->Inject<ChestItemFeature>(std::make_shared<ChestItemFeature>());
        giver = &features->Inject<Giver>(std::make_shared<Giver>());
        features->InitFeatures();
        core.preferences.SetText("Vantrel_UserSate", record);
        user->LoadUserData({});
        chests = features->Resolve<ChestItemFeature>();
    }
    ~Session() { core.services.DisposeAllServices(); }

    void Give(std::initializer_list<int64_t> coinsOfEach) {
        Items reward;
        for (const int64_t coins : coinsOfEach) {
            Items contents;
            contents._coins = {{coins}};
            reward._chests.push_back({1, "", contents});
        }
        inventory->Deposit(reward);
    }
    int64_t Coins() const { return inventory->GetAmount(ItemType::Coins); }
    std::string Stored() const { return core.preferences.GetText("Vantrel_UserSate"); }

    CoreServices core;
    Scene scene{Engine{.clock = &core.clock}};
    FeatureResolver* features = nullptr;
    InventoryService* inventory = nullptr;
    UserStateFeature* user = nullptr;
    ChestItemFeature* chests = nullptr;
    Giver* giver = nullptr;
};

TEST(ChestTest, AFreeDoublingCountsForOneChestAndEachPaysOnce) {
    Session run(ToJson(UserStateData()));
    run.chests->ActivateDoubleRewardForTheNextChest();
    run.Give({10, 5, 3});
    EXPECT_EQ(run.Coins(), 0);
    run.chests->Double();
    run.chests->Double();
    run.chests->Claim();
    EXPECT_EQ(run.Coins(), 20);
    EXPECT_FALSE(run.chests->CanDouble());
    for (const int64_t coins : {25, 28, 28}) {
        run.chests->Claim();
        EXPECT_EQ(run.Coins(), coins);
    }
}

TEST(ChestTest, AChestThatHoldsAnotherOneIsReceivedAllTheSame) {
    Giver::News.clear();
    Session run(ToJson(UserStateData()));
    Items inner, outer, reward;
    inner._coins = {{5}};
    outer._coins = {{10}};
    outer._chests = {{1, "", inner}};
    reward._chests = {{1, "", outer}};
    run.chests->SetGiverOfTheNextChest(*run.giver, 7);
    run.inventory->Deposit(reward);
    run.chests->Claim();
    EXPECT_EQ(run.Coins(), 10);
    run.chests->Claim();
    EXPECT_EQ(run.Coins(), 15);
    EXPECT_EQ(Giver::News, "10 for 7 ");
}

TEST(ChestTest, CallbacksForOpenedChestsWaitForTheLastOne) {
    Session run(ToJson(UserStateData()));
    std::string order;
    run.chests->WhenAllAreOpened([&] { order += "without any, "; });
    run.Give({10, 5});
    run.chests->WhenAllAreOpened([&] { order += "last"; });
    for (int i = 0; i < 2; ++i) {
        run.chests->Claim();
        order += "taken, ";
        if (i == 1) run.chests->WhenAllAreOpened([&] { order += " of all"; });
        order += "gone, ";
        run.chests->ShowNextChest();  // as its popup does then
    }
    run.chests->ShowNextChest();
    EXPECT_EQ(order, "without any, taken, gone, taken, gone, last of all");
}

TEST(ChestTest, WhoeverWaitsForThemOpensChestsOfAnEarlierRun) {
    std::string record = ToJson(UserStateData());
    {
        Session run(record);
        run.Give({10});
        record = run.Stored();
    }
    Session run(record);
    run.chests->WhenAllAreOpened([] {});
    bool isAskedFor = false;
    const auto tell = [&](const Result& second) { isAskedFor = second.Failed(); };
    run.core.services.Resolve<PopupService>()->Show(std::make_shared<ChestPopupController>(),
                                                    PopupDisplayMode::Regular, tell);
    EXPECT_TRUE(isAskedFor) << "or nobody could ever leave a popup that pays";
}

TEST(ChestTest, GiversHearOfTheirChestsInLaterRunsToo) {
    Giver::News.clear();
    std::string record = ToJson(UserStateData());
    {
        Session run(record);
        run.chests->ActivateDoubleRewardForTheNextChest();
        run.chests->SetGiverOfTheNextChest(*run.giver, 7);
        run.Give({10, 5});
        record = run.Stored();
    }
    {
        Session run(record);
        run.chests->Double();
        record = run.Stored();
        EXPECT_EQ(Giver::News, "doubled ");
    }
    Session run(record);
    run.Give({100});
    for (int i = 0; i < 3; ++i) run.chests->Claim();
    EXPECT_EQ(run.Coins(), 125);
    EXPECT_EQ(Giver::News, "doubled 20 for 7 doubled ");
}

TEST(ChestTest, LooksAsItsSkinIsConfigured) {
    EXPECT_EQ(ChestSkinOf("moss").IconClosed, "icon_chest") << "while no client runs";
    Session run(ToJson(UserStateData()));
    run.core.assets.data["config/FeatureConfigs/ChestItemConfig"] =
        R"({"_chestSkinDatas": [{"SkinName": "moss", "IconClosed": "green", "GlowColor": "#00FF00"}]})";
    EXPECT_EQ(ChestSkinOf("moss").IconClosed, "green");
    EXPECT_EQ(ChestSkinOf("moss").GlowColor, (Color{0, 1, 0, 1}));
    EXPECT_EQ(ChestSkinOf("Moss").IconClosed, "icon_chest");
}

TEST(ChestTest, ThePassDoublesAndOffersToDoubleOnceMore) {
    Session run(ToJson(UserStateData()));
    run.features->Resolve<PremiumFeature>()->OnPremiumPurchaseComplete();
    run.Give({10});
    EXPECT_EQ(TotalOf(run.chests->Contents()._coins), 20);
    run.chests->Double();
    run.chests->Claim();
    EXPECT_EQ(run.Coins(), 40);
}

}  // namespace
}  // namespace vantrel

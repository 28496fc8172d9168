#include "game/lobby/garden/scene_feature.h"

#include <gtest/gtest.h>

#include "game/goods/inventory/inventory_service.h"
#include "game/goods/premium/premium_feature.h"
#include "game/lobby/garden/scene_records.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"
#include "test_support/core_services.h"

namespace vantrel {
namespace {

constexpr char RecordKey[] = "Vantrel_UserSate";

/// In the first garden a pond (3) takes the place of weeds (9) and needs a lamp (1) and a tree (2).
constexpr char Gardens[] = R"({"_sceneConfigs": [
    {"name": "first", "sceneId": 1, "reward": {"_coins": [{"_amount": 100}]}, "itemConfigs": [
        {"id": 9, "price": 0, "revealed": true}, {"id": 1, "price": 6}, {"id": 2, "price": 8},
        {"id": 3, "price": 9, "dependencies": [1, 2], "removedItems": [9]}]},
    {"name": "second", "sceneId": 2, "reward": {"_coins": [{"_amount": 1000}]}, "itemConfigs": [
        {"id": 1, "price": 5}]}]})";

/// The game from its start to its end, on the record that the time before has left.
struct Session {
    explicit Session(const std::string& record) {
        core.assets.data["config/FeatureConfigs/SceneConfigurations"] = Gardens;
        core.preferences.SetText(RecordKey, record);
        inventory = &core.services.Inject<InventoryService>(std::make_shared<InventoryService>());
        features = &core.services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
        user = &features->Inject<UserStateFeature>(std::make_shared<UserStateFeature>(core.preferences));
        features->Inject<GameContentFeature>(std::make_shared<GameContentFeature>());
        features->Inject<PremiumFeature>(std::make_shared<PremiumFeature>());
        gardens = &features->Inject<SceneFeature>(std::make_shared<SceneFeature>());
        features->Inject<CoinItemFeature>(std::make_shared<CoinItemFeature>());
        features->Inject<CloverItemFeature>(std::make_shared<CloverItemFeature>());
        features->InitFeatures();
        user->LoadUserData({});
        gardens->FetchDecorSceneData([this](const Result& result) { isReady = !result.Failed(); });
    }
    ~Session() { features->DisposeAllFeatures(); }

    bool Buy(int itemId) {
        for (const SceneItemConfiguration& item : gardens->CurrentScene().itemConfigs) {
            if (item.id == itemId) return gardens->ClaimSceneItem(item);
        }
        return false;
    }
    int64_t Coins() const { return inventory->GetAmount(ItemType::Coins); }
    int64_t Clovers() const { return inventory->GetAmount(ItemType::Clovers); }
    std::string Stored() const { return core.preferences.GetText(RecordKey); }

    CoreServices core;
    InventoryService* inventory = nullptr;
    FeatureResolver* features = nullptr;
    UserStateFeature* user = nullptr;
    SceneFeature* gardens = nullptr;
    bool isReady = false;
};

std::string Record(int clovers, const std::string& scenes) {
    return R"({"currentLevel": 5, "currencyData": {"clovers": )" + std::to_string(clovers) +
           R"(}, "scenes": [)" + scenes + "]}";
}

TEST(SceneFeatureTest, SellsWhatIsPaidForAndInItsTurn) {
    const struct {
        const char* what;
        int clovers;
        const char* achieved;
        int item;
        bool isSold;
        int left;
    } cases[] = {
        {"exactly enough", 6, "", 1, true, 0},         {"one too few", 5, "", 1, false, 5},
        {"owned already", 50, "1", 1, false, 50},      {"half of what it needs", 50, "1", 3, false, 50},
        {"all that it needs", 50, "2,1", 3, true, 41}, {"free things are not sold", 50, "", 9, false, 50}};
    for (const auto& [what, clovers, achieved, item, isSold, left] : cases) {
        SCOPED_TRACE(what);
        Session session(
            Record(clovers, R"({"sceneId": 1, "achievedItems": [)" + std::string(achieved) + "]}"));
        EXPECT_EQ(session.Buy(item), isSold);
        EXPECT_EQ(session.Clovers(), left);
        EXPECT_EQ(Session(session.Stored()).Clovers(), left);
    }
}

TEST(SceneFeatureTest, ShowsWhatIsOwnedAndWhatNothingHasReplaced) {
    Session session(Record(50, R"({"sceneId": 1, "achievedItems": [1]})"));
    const auto shown = [&] {
        std::vector<int> ids;
        for (const int id : {1, 2, 3, 9}) {
            if (session.gardens->IsSceneItemAvailable(1, id)) ids.push_back(id);
        }
        return ids;
    };
    EXPECT_EQ(shown(), (std::vector{1, 9}));
    ASSERT_TRUE(session.Buy(2) && session.Buy(3));
    EXPECT_EQ(shown(), (std::vector{1, 2, 3}));
    EXPECT_FALSE(session.gardens->IsSceneItemAvailable(3, 1));
}

TEST(SceneFeatureTest, PaysForAGardenOnceWheneverTheGameIsKilled) {
    // Each record that is ever written is one that a killed game may leave behind.
    std::vector<std::string> records;
    Session session(Record(50, R"({"sceneId": 1, "achievedItems": [1, 2]})"));
    const Subscription saves =
        session.user->OnSaveUserState.Add([&](SaveUsrStateReason) { records.push_back(session.Stored()); });
    ASSERT_TRUE(session.Buy(3));
    EXPECT_EQ(session.Coins(), 0);  // it waits for the player to take it
    EXPECT_EQ(session.gardens->CurrentScene().sceneId, 2);
    session.gardens->DepositSceneReward();
    session.gardens->DepositSceneReward();
    records.push_back(session.Stored());

    ASSERT_GE(records.size(), 3u);
    for (size_t i = 0; i < records.size(); ++i) {
        const bool isBought = i > 0;
        for (std::string record = records[i]; const int start : {1, 2}) {
            SCOPED_TRACE("record " + std::to_string(i) + ", start " + std::to_string(start));
            Session next(record);
            EXPECT_EQ(next.Coins(), isBought ? 100 : 0);
            EXPECT_EQ(next.Clovers(), isBought ? 41 : 50);
            EXPECT_EQ(next.gardens->CurrentScene().sceneId, isBought ? 2 : 1);
            record = next.Stored();
        }
    }
}

TEST(SceneFeatureTest, DoublesWhatAGardenBringsBeforeItIsPaid) {
    Session session(Record(50, R"({"sceneId": 1, "achievedItems": [1, 2]})"));
    session.gardens->DoubleSceneReward();  // there is none yet
    ASSERT_TRUE(session.Buy(3));
    session.gardens->DoubleSceneReward();
    session.gardens->DepositSceneReward();
    EXPECT_EQ(session.Coins(), 200);

    Session premium(Record(50, R"({"sceneId": 1, "achievedItems": [1, 2]})"));
    premium.features->Resolve<PremiumFeature>()->OnPremiumPurchaseComplete();
    ASSERT_TRUE(premium.Buy(3));
    EXPECT_EQ(TotalOf(premium.gardens->WaitingSceneReward()._coins), 200) << "by itself, with the pass";
}

TEST(SceneFeatureTest, TakesTheFirstRewardThatTheServerNames) {
    Session session(Record(50, ""));
    const auto coins = [](int amount) {
        return std::vector<ItemGameContent>{
            {.amount = amount, .type = "coin", .variant = {}, .skin = {}, .contents = {}}};
    };
    session.features->Resolve<GameContentFeature>()->GameContent(&SceneSettings::sceneOverrides).data =
        SceneOverridesGameContent{{{2, 0, coins(7)}, {1, 0, {}}, {1, 0, coins(10)}, {1, 0, coins(20)}}};
    EXPECT_EQ(TotalOf(session.gardens->GetSceneReward(1)._coins), 10);
}

TEST(SceneFeatureTest, StaysInTheLastGardenUntilANewerGameBringsAnother) {
    Session session(
        Record(5, R"({"sceneId": 1, "achievedItems": [1, 2, 3]}, {"sceneId": 2, "achievedItems": []})"));
    EXPECT_TRUE(session.gardens->CanUpgrade());
    ASSERT_TRUE(session.Buy(1));
    EXPECT_TRUE(session.gardens->IsCurrentSceneCompleted());
    EXPECT_FALSE(session.gardens->CanUpgrade());
    Session next(session.Stored());
    EXPECT_EQ(next.gardens->CurrentScene().sceneId, 2);
    EXPECT_EQ(next.Coins(), 1000);
    Session later(Record(5, R"({"sceneId": 1, "achievedItems": [1, 2, 3]})"));
    EXPECT_EQ(later.gardens->CurrentScene().sceneId, 2);
}

TEST(SceneFeatureTest, TestersFinishAGardenForNothingAndGoToAnyOther) {
    Session session(Record(5, R"({"sceneId": 1, "achievedItems": [2]})"));
    session.gardens->CompleteScene();
    EXPECT_EQ(session.Clovers(), 5);
    EXPECT_EQ(TotalOf(session.gardens->WaitingSceneReward()._coins), 100);
    EXPECT_EQ(session.gardens->CurrentScene().sceneId, 2);
    EXPECT_FALSE(session.gardens->IsCurrentSceneCompleted());
    session.gardens->ForceUpgradeSceneTo(1);
    EXPECT_EQ(session.gardens->CurrentScene().sceneId, 1);
    EXPECT_EQ(session.gardens->AchievedItems(session.gardens->CurrentScene()), 0) << "it begins anew";
    session.gardens->CompleteScene();
    EXPECT_EQ(session.gardens->CurrentScene().sceneId, 2);
    ASSERT_TRUE(session.Buy(1)) << "the next one has no second list of things";
    EXPECT_TRUE(session.gardens->IsCurrentSceneCompleted());
}

TEST(SceneFeatureTest, SellsNothingWhileAGardenIsTakenBack) {
    Session session(Record(
        50,
        R"({"sceneId": 1, "achievedItems": [1, 2, 3]}, {"sceneId": 2, "achievedItems": [1]}, {"sceneId": 7})"));
    EXPECT_EQ(session.gardens->CurrentScene().sceneId, 2);
    EXPECT_FALSE(session.Buy(1));
    EXPECT_EQ(session.Clovers(), 50);
}

TEST(SceneFeatureTest, BeginsInTheFirstGarden) {
    Session session(Record(6, ""));
    ASSERT_TRUE(session.isReady);
    EXPECT_EQ(session.gardens->CurrentScene().sceneId, 1);
    EXPECT_TRUE(session.Buy(1));
    EXPECT_EQ(session.gardens->AchievedItems(session.gardens->CurrentScene()), 1);
}

}  // namespace
}  // namespace vantrel

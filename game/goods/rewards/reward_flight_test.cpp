/*
 * Runs CollectReward against small scenes built from JSON and checks that payment comes before
 * arrival, what the raised counters show, and which targets are raised. The fixture sets up the
 * services over a stored player with 1000 coins and 4 lives. A test adds the counters or targets
 * it needs, calls Collect, then steps frames and reads the scene. Both callbacks write to `story`,
 * so one string holds their order and how often they came.
 */
#include <gtest/gtest.h>

#include "engine/records/json.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/inventory/power_up_features.h"
#include "game/goods/rewards/currency_animation_effect_view.h"
#include "game/goods/rewards/package_view_v2.h"
#include "game/player/user/user_state_feature.h"
#include "test_support/screen_services.h"

namespace vantrel {
namespace {

constexpr char Counter[] = R"({"size": [200, 60], "CurrencyChipView": {"_kind": "Coins", "_icon": "icon",
    "_amountText": "amount"}, "children": [{"name": "icon", "size": [50, 50], "Image": {}},
    {"name": "amount", "size": [90, 50], "Label": {}}]})";
// Only the lobby takes UndoPowerUp itself; the event page below has just a PlayButton.
// BringsNoPlayButtonUpBesideAnother depends on this difference.
constexpr char Lobby[] = R"({"size": [500, 200],
    "CurrencyAnimationTarget": {"_currencies": ["PlayButton", "UndoPowerUp"]}})";
constexpr char EventPage[] =
    R"({"size": [500, 200], "CurrencyAnimationTarget": {"_currencies": ["PlayButton"]}})";
constexpr char Air[] = R"({"at": "fill", "Canvas": {}, "CanvasGroup": {},
    "CurrencyAnimationEffectView": {"_icon": "flying", "_starsParticleSystem": "sparks"}, "children": [
    {"name": "flying", "size": [50, 50], "active": false, "Image": {}},
    {"name": "sparks", "size": [1, 1], "ParticleSystem": {}}]})";
constexpr char Cards[] = R"({"size": [800, 300], "PackageViewV2": {"_card": "card"}, "children": [
    {"name": "card", "size": [250, 280], "children": [{"name": "icon", "size": [50, 50], "Image": {}},
    {"name": "amount", "size": [90, 50], "Label": {}}]}]})";

class RewardFlightTest : public testing::Test {
protected:
    // The order matters: all features are injected before InitFeatures, and the record is stored
    // before LoadUserData, which has to find it there.
    RewardFlightTest() {
        auto& features = core.services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
        inventory = &core.services.Inject<InventoryService>(std::make_shared<InventoryService>());
        auto& user = features.Inject<UserStateFeature>(std::make_shared<UserStateFeature>(core.preferences));
        features.Inject<CoinItemFeature>(std::make_shared<CoinItemFeature>());
        features.Inject<LifeItemFeature>(std::make_shared<LifeItemFeature>());
        features.Inject<UndoItemFeature>(std::make_shared<UndoItemFeature>());
        features.InitFeatures();
        UserStateData record;
        record.currencyData.coins = 1000;
        record.currencyData.lives = 4;
        core.preferences.SetText("Vantrel_UserSate", ToJson(record));
        user.LoadUserData({});
        cards = Create("Cards").Get<PackageViewV2>();
    }
    SceneObject& Create(const char* view) { return *core.views.Create(core.scene, view, nullptr); }
    // Sets the amount from the inventory before any reward is paid, so a new counter starts at
    // 1000.
    CurrencyChipView& AddCounter() {
        auto& counter = *Create("Counter").Get<CurrencyChipView>();
        counter.SetCurrencyAmount(inventory->GetAmount(ItemType::Coins));
        return counter;
    }
    /// Says what has happened, in order.
    void Collect(const Items& reward) {
        cards->Show(reward);
        // The reward is captured by value, so `pay` does not depend on the caller's object. The
        // deposit is made inside it, which lets a test tell the balance from what a counter still
        // shows.
        CollectReward(
            reward, *cards,
            [this, reward] {
                inventory->Deposit(reward);
                story += "paid ";
            },
            [this] { story += "arrived "; });
    }

    // Declared as a member with its initializer, so it is ready when the constructor body uses its
    // services. No test creates "RewardFlight" itself; it is there for CollectReward. The classes
    // named in the JSON are added here as well.
    ScreenServices core{{{"Counter", Counter},
                         {"Lobby", Lobby},
                         {"EventPage", EventPage},
                         {"RewardFlight", Air},
                         {"Cards", Cards}},
                        {[](std::vector<const ComponentClass*>& classes) {
                            classes.insert(
                                classes.end(),
                                {&ClassOf<CurrencyAnimationTarget>(), &ClassOf<CurrencyChipView>(),
                                 &ClassOf<PackageViewV2>(), &ClassOf<CurrencyAnimationEffectView>()});
                        }}};
    InventoryService* inventory = nullptr;
    PackageViewV2* cards = nullptr;
    std::string story;
};

// Two counters are on the screen, but one active copy may be in the flight. It still shows 1000
// when the inventory already has 1050, and gets to 1050 by the time of arrival.
TEST_F(RewardFlightTest, PaysFirstAndLetsTheNewestCounterCount) {
    AddCounter();
    AddCounter();
    Collect(Some(ItemType::Coins, 50));
    EXPECT_EQ(story, "paid ");
    EXPECT_EQ(inventory->GetAmount(ItemType::Coins), 1050);
    // Looks only below roots that carry the flight's view, so the two counters of the screen
    // itself are left out.
    const auto counters = [this] {
        std::vector<int64_t> shown;
        for (const auto& root : core.scene.Roots()) {
            if (!root->Get<CurrencyAnimationEffectView>()) continue;
            for (const auto* counter : root->GetAllBelow<CurrencyChipView>())
                if (counter->Object().IsActive()) shown.push_back(counter->CurrencyAmount());
        }
        return shown;
    };
    EXPECT_EQ(counters(), std::vector<int64_t>{1000}) << "one is brought up, and knows nothing yet";
    while (story == "paid ") core.Frames(1);
    EXPECT_EQ(story, "paid arrived ");
    EXPECT_EQ(counters(), std::vector<int64_t>{1050});
    // Time enough for the flight to clear away its counter; `onComplete` must not come a second
    // time meanwhile.
    core.Seconds(2);
    EXPECT_EQ(story, "paid arrived ");
    EXPECT_TRUE(counters().empty());
}

// Four lives and three more would be seven, yet the counter has to end at 5 and not at the plain
// sum.
TEST_F(RewardFlightTest, CountsNoMoreThanThePlayerHas) {
    auto& hearts = *Create("Counter").Get<CurrencyChipView>();
    // The JSON makes it a counter of coins. The kind is changed before Collect looks for a
    // counter, and AddCounter is avoided because it would fill in the coins.
    hearts._kind = ItemType::Lives;
    Collect(Some(ItemType::Lives, 3));
    const auto shown = [this] {
        // Nothing is created after Collect, so the last root is the flight.
        return core.scene.Roots()
            .back()
            ->Get<CurrencyAnimationEffectView>()
            ->Object()
            .GetBelow<CurrencyChipView>()
            ->CurrencyAmount();
    };
    EXPECT_EQ(shown(), 4);
    while (story == "paid ") core.Frames(1);
    EXPECT_EQ(shown(), 5);
}

// The first flight raises the lobby, the one target there is. With the event page created later,
// that page alone must be raised, though only the lobby lists UndoPowerUp: raising both would show
// two play buttons.
TEST_F(RewardFlightTest, BringsNoPlayButtonUpBesideAnother) {
    const auto targets = [this] {
        std::vector<std::string> names;
        // No frame runs between the two rewards, so the first flight may still be there; reading
        // the last root picks the newer one.
        for (const auto* target : core.scene.Roots().back()->GetAllBelow<CurrencyAnimationTarget>())
            names.push_back(target->Object().Name());
        return names;
    };
    Create("Lobby");
    Collect(Some(ItemType::UndoPowerUp, 1));
    EXPECT_EQ(targets(), std::vector<std::string>{"Lobby(Clone)"});
    Create("EventPage");
    Collect(Some(ItemType::UndoPowerUp, 1));
    EXPECT_EQ(targets(), std::vector<std::string>{"EventPage(Clone)"});
}

// The 5 and 9 coins inside the chests must not be added to the 7 outside. Each chest has a card of
// its own, whose amount stays empty as RewardText gives no text for chests.
TEST_F(RewardFlightTest, ShowsEachChestByItself) {
    Items reward = Some(ItemType::Coins, 7);
    reward._chests = {{3, "garden", Some(ItemType::Coins, 5)}, {1, "", Some(ItemType::Coins, 9)}};
    cards->Show(reward);
    std::vector<std::string> amounts;
    for (const auto* label : cards->Object().GetAllBelow<Label>())
        if (label->Object().IsActive()) amounts.push_back(label->Text());
    EXPECT_EQ(amounts, (std::vector<std::string>{"+7", "", ""}));
}

// Without a counter the coins are still paid and completion still comes. For the empty reward no
// frame is stepped, so both callbacks must have run before Collect returns.
TEST_F(RewardFlightTest, PaysWithoutAnyCounterAndWithNothingToFly) {
    Collect(Some(ItemType::Coins, 5));
    core.Seconds(3);
    EXPECT_EQ(story, "paid arrived ");
    EXPECT_EQ(inventory->GetAmount(ItemType::Coins), 1005);
    Collect({});
    EXPECT_EQ(story, "paid arrived paid arrived ");
}

}  // namespace
}  // namespace vantrel

#include <gtest/gtest.h>

#include "engine/records/json.h"
#include "framework/core/debugger.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/inventory/power_up_features.h"
#include "game/goods/inventory/power_up_records.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"
#include "test_support/core_services.h"

namespace vantrel {
namespace {

using namespace std::chrono;

constexpr char RecordKey[] = "Vantrel_UserSate";
const UtcTime Noon = sys_days(2024y / January / 1) + hours(12);
constexpr int64_t NoonTicks = 638'397'072'000'000'000;  ///< the same in 100 ns since the year 1

struct EventNames : IBIAnalyticsService {
    void Emit(BIAnalyticsEvent name, EventCategory, Value::Map) override { names.emplace_back(NameOf(name)); }
    void AddCurrencyProperties(CurrencyFlowType, const Items&, Value::Map&) const override {}
    std::vector<std::string> names;
};

/// A player at noon, with a record as the test writes it.
struct Player {
    explicit Player(const UserCurrencyData& owned) {
        core.clock.SetUtc(Noon - seconds(3));
        DateTimeUtils::Init(core.hub, "127.0.0.1", 9, {});
        core.Step(3);  // until it is clear that no time server answers
        events = &core.services.Inject<IBIAnalyticsService>(std::make_shared<EventNames>());
        features = &core.services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
        inventory = &core.services.Inject<InventoryService>(std::make_shared<InventoryService>());
        user = &features->Inject<UserStateFeature>(std::make_shared<UserStateFeature>(core.preferences));
        content = &features->Inject<GameContentFeature>(std::make_shared<GameContentFeature>());
        features->Inject<CoinItemFeature>(std::make_shared<CoinItemFeature>());
        features->Inject<LifeItemFeature>(std::make_shared<LifeItemFeature>());
        features->Inject<UndoItemFeature>(std::make_shared<UndoItemFeature>());
        features->Inject<InfiniteUndoItemFeature>(std::make_shared<InfiniteUndoItemFeature>());
        features->Inject<ShuffleItemFeature>(std::make_shared<ShuffleItemFeature>());
        features->Inject<InfiniteLivesItemFeature>(std::make_shared<InfiniteLivesItemFeature>());
        features->Inject<CrownItemFeature>(std::make_shared<CrownItemFeature>());
        features->Inject<PuzzlePieceItemFeature>(std::make_shared<PuzzlePieceItemFeature>());
        features->Inject<YinYangItemFeature>(std::make_shared<YinYangItemFeature>());
        features->InitFeatures();

        UserStateData record;
        record.currencyData = owned;
        core.preferences.SetText(RecordKey, ToJson(record));
        user->LoadUserData({});
        saves = user->OnSaveUserState.Add([this](SaveUsrStateReason) { ++saveCount; });
    }

    ~Player() { features->DisposeAllFeatures(); }

    UserStateData Stored() const {
        UserStateData stored;
        EXPECT_TRUE(FromJson(core.preferences.GetText(RecordKey), stored));
        return stored;
    }

    CoreServices core;
    EventNames* events = nullptr;
    FeatureResolver* features = nullptr;
    InventoryService* inventory = nullptr;
    UserStateFeature* user = nullptr;
    GameContentFeature* content = nullptr;
    Subscription saves;
    int saveCount = 0;
};

TEST(InventoryTest, CountsEveryEntryAndSavesOnce) {
    Player player({.coins = 200, .lives = 3});
    std::vector<std::string> events;
    const Subscription coins = player.inventory->Subscribe(ItemType::Coins, [&](BaseItemFeature& feature) {
        events.push_back("coins " + std::to_string(feature.GetAmount()));
    });
    const Subscription all = player.inventory->GetItemFeature(ItemType::Coins)->OnDepositComplete.Add([&] {
        events.push_back("all");
    });
    const Subscription lives =
        player.inventory->Subscribe(ItemType::Lives, [&](BaseItemFeature&) { events.push_back("lives"); });

    Items reward;
    reward._lives = {{1}};
    reward._coins = {{100}, {-30}};
    reward._infiniteLives = {{30}};  // which wants a save of its own
    player.inventory->Deposit(reward);
    ASSERT_GE(events.size(), 4u);
    EXPECT_EQ(std::vector(events.begin(), events.begin() + 4),
              (std::vector<std::string>{"coins 300", "coins 270", "all", "lives"}));
    EXPECT_EQ(player.saveCount, 1);
    EXPECT_EQ(player.Stored().currencyData.coins, 270);

    Items price;
    price._coins = {{-40}, {16'777'217}};
    price._infiniteLives = {{30}};
    player.inventory->Withdraw(price);
    EXPECT_EQ(player.inventory->GetAmount(ItemType::Coins), 270 - 40 - 16'777'217);
    EXPECT_TRUE(player.features->Resolve<LifeItemFeature>()->IsInfiniteLives());
    EXPECT_EQ(player.saveCount, 2);
}

TEST(InventoryTest, SellsOnlyWhatCanBePaid) {
    Player player({.coins = 200});
    const struct {
        std::vector<Currency> coins;
        bool isPossible;
    } cases[] = {{{}, true},       {{{0}}, true},     {{{200}}, true},        {{{201}}, false},
                 {{{-200}}, true}, {{{-300}}, false}, {{{150}, {100}}, false}};
    for (const auto& [coins, isPossible] : cases) {
        Items price;
        price._coins = coins;
        EXPECT_EQ(player.inventory->CanWithdraw(price), isPossible) << ToJson(price);
    }
}

TEST(InventoryTest, ReportsItemsWithoutAFeature) {
    Player player({});
    std::vector<std::string> errors;
    const Subscription log = Debugger::OnErrorReceived.Add(
        [&](std::string_view, std::string_view kind, std::string_view) { errors.emplace_back(kind); });
    Items reward;
    reward._yinYang = {{1}};
    player.inventory->Deposit(reward);
    EXPECT_EQ(player.inventory->GetAmount(ItemType::PlayButton), 0);
    EXPECT_EQ(errors, (std::vector<std::string>{"YinYang", "PlayButton"}));
}

TEST(InventoryTest, CountsPuzzlePiecesByTheirNumbers) {
    Player player({});
    const auto give = [&](std::vector<PuzzlePieceItem> pieces) {
        Items reward;
        reward._puzzlePieces = std::move(pieces);
        player.inventory->Deposit(reward);
        return ToJson(player.Stored().currencyData.puzzlePieces);
    };
    std::vector<int> missing{6, 5, 4};
    player.features->Resolve<PuzzlePieceItemFeature>()->ChooseMissingPiece = [&] {
        const int piece = missing.empty() ? -1 : missing.back();
        if (!missing.empty()) missing.pop_back();
        return piece;
    };
    EXPECT_EQ(give({{1, 7}, {1, 7}}), R"([{"_amount":2,"_id":7}])");
    EXPECT_EQ(give({{-2, 7}, {1, 0}}), R"([{"_amount":1,"_id":4}])");
    EXPECT_EQ(
        give({{4, 0}}),
        R"([{"_amount":1,"_id":4},{"_amount":1,"_id":5},{"_amount":1,"_id":6},{"_amount":2,"_id":-1}])");
}

TEST(InventoryTest, HandsOverAPendingGrantOnce) {
    Player player({.coins = 10});
    Items reward;
    reward._coins = {{5}};
    reward._infiniteLives = {{30}};
    reward._crowns = {{1}};
    player.user->AddPendingGrant("level", reward);
    player.user->AddPendingGrant("quest", reward);
    player.user->SaveUserData();

    // Whatever a crash leaves on the disk, each grant either waits there or has arrived as a whole.
    const Subscription each = player.inventory->Subscribe(ItemType::Coins, [&](BaseItemFeature&) {
        player.user->SaveUserData();
        const UserStateData stored = player.Stored();
        EXPECT_EQ(stored.currencyData.coins + 5 * static_cast<int64_t>(stored.pendingGrants.size()), 20);
        EXPECT_EQ(stored.currencyData.crowns + static_cast<int64_t>(stored.pendingGrants.size()), 2);
    });
    for (const char* id : {"level", "quest"}) {
        const std::optional<Items> grant = player.user->TakePendingGrant(id);
        ASSERT_TRUE(grant);
        player.inventory->Deposit(*grant);
        EXPECT_FALSE(player.user->TakePendingGrant(id));
    }
    EXPECT_EQ(player.Stored().currencyData.coins, 20);
    EXPECT_EQ(player.Stored().currencyData.crowns, 2);
    EXPECT_TRUE(player.Stored().pendingGrants.empty());
}

TEST(InventoryTest, GivesLivesBackForTheTimeAway) {
    constexpr int64_t second = 10'000'000;
    const struct {
        int64_t lives, secondsAway, expected, next;
    } cases[] = {
        {1, 4000, 3, 1400}, {1, 5400, 4, 1800}, {0, 3 * 86400, 5, 0}, {4, 100, 4, 1700}, {2, -500, 2, 1800}};
    for (const auto& [lives, away, expected, next] : cases) {
        SCOPED_TRACE(away);
        Player player({.lives = lives, .lifeRechargeStart = NoonTicks - away * second});
        const auto* feature = player.features->Resolve<LifeItemFeature>();
        EXPECT_EQ(feature->GetAmount(), expected);
        EXPECT_EQ(feature->RemainingTime(), next);
        const int64_t start = player.user->UserStateData()->currencyData.lifeRechargeStart;
        EXPECT_EQ(start, next == 0 ? 0 : NoonTicks - (1800 - next) * second);
    }
}

TEST(InventoryTest, GivesLivesBackWhileTheGameRuns) {
    Player player({.lives = 5});
    auto* lives = player.features->Resolve<LifeItemFeature>();
    std::vector<int> waits;
    const Subscription kept =
        lives->OnStartRecurrenceTimer.Add([&](int seconds) { waits.push_back(seconds); });
    int returns = 0;
    const Subscription heard = lives->OnLifeReturned.Add([&] { ++returns; });
    Items price;
    price._lives = {{3}};
    player.inventory->Withdraw(price);
    EXPECT_EQ(waits, std::vector{1800});
    player.core.Step(900);
    EXPECT_EQ(lives->RemainingTime(), 900);
    player.core.Step(900);
    EXPECT_EQ(lives->GetAmount(), 3);
    EXPECT_EQ(returns, 1);
    EXPECT_EQ(player.events->names, (std::vector<std::string>{"load_user_data", "add_life"}));
    player.core.Step(3700);  // the device slept
    EXPECT_EQ(lives->GetAmount(), 5);
    EXPECT_EQ(lives->RemainingTime(), 0);
    EXPECT_EQ(waits.back(), 0);

    returns = 0;  // what is given or won is no return
    price._lives = {{-9}};
    player.inventory->Deposit(price);
    EXPECT_EQ(lives->GetAmount(), 0);
    price._lives = {{9}};
    player.inventory->Deposit(price);
    EXPECT_EQ(lives->GetAmount(), 5);
    EXPECT_EQ(returns, 0);
}

TEST(InventoryTest, LengthensInfiniteTime) {
    Player player({.undoPowerUps = 2, .infiniteUndoPuExpireTime = ToUnixMs(Noon) + 15 * 60'000});
    auto* undo = player.features->Resolve<UndoItemFeature>();
    auto* lives = player.features->Resolve<LifeItemFeature>();
    EXPECT_FALSE(lives->IsInfiniteLives());
    Items reward;
    reward._infiniteUndoPowerUps = {{60}};
    reward._infiniteLives = {{30 * 24 * 60}};  // more milliseconds than an int has
    player.inventory->Deposit(reward);
    EXPECT_EQ(undo->InfiniteTimeLeft(), 75 * 60);
    EXPECT_EQ(undo->GetAmount(), 2);
    EXPECT_EQ(lives->InfiniteLivesTimeLeft(), 30 * 86400);
    player.inventory->Deposit(Some(ItemType::InfiniteLives, 60));
    EXPECT_EQ(lives->InfiniteLivesTimeLeft(), 30 * 86400 + 3600);

    player.core.Step(1);
    player.core.clock.SetUtc(Noon +
                             days(40));  // a player who turns the device's clock gains and loses nothing
    player.core.Step(75 * 60 - 3);
    EXPECT_TRUE(undo->IsInfinite());
    player.core.Step(1);
    EXPECT_FALSE(undo->IsInfinite());
}

TEST(InventoryTest, AsksTheServersPrice) {
    Player player({});
    player.core.assets.data["server/features"] =
        R"({"powerups": {"data": {"undo": {"price": 300}, "shuffle": {"price": 400}}}})";
    const auto price = [&](const BasePowerUpFeature* powerUp) {
        return TotalOf(powerUp->CurrencyPrice()._coins);
    };
    const auto* undo = player.features->Resolve<UndoItemFeature>();
    const auto* shuffle = player.features->Resolve<ShuffleItemFeature>();
    EXPECT_EQ(price(undo), 300) << "as it was when the game was built";
    player.content->GameContent(&PowerUpSettings::powerups).data = {.undo = {{.price = 450}}};
    EXPECT_EQ(price(undo), 450);
    EXPECT_EQ(price(shuffle), 400) << "the server says nothing of it";
    player.content->GameContent(&PowerUpSettings::powerups).data = {.shuffle = {{.price = 0}},
                                                                    .undo = {{.unlockLevel = 3}}};
    EXPECT_EQ(price(undo), 300) << "it says no price";
    EXPECT_EQ(price(shuffle), 0) << "it says that it is free";
}

}  // namespace
}  // namespace vantrel

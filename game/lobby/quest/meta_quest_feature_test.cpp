#include "game/lobby/quest/meta_quest_feature.h"

#include "game/level/play/shipped_content_fixture.h"
#include "game/lobby/onboarding/lobby_hints_feature.h"

namespace vantrel {
namespace {

/// The levels of the game, and three quests of two days each. The server wants 6 tiles for 100 coins from the
/// first quest, and 3 for a chest with 50 from the second; it leaves the third one's number to the game.
class MetaQuestTest : public ShippedContentTest {
protected:
    MetaQuestTest() {
        quest = &Add<MetaQuestFeature>();
        features->Inject<LobbyHintsFeature>(std::make_shared<LobbyHintsFeature>(core.preferences));
        LoadPlayer();
        WaterTileQuestGameContent settings;
        settings.active = true;
        settings.unlockLevel = 15;
        settings.tiers = {
            {6, {CoinReward(100)}},
            {3, {{.amount = 1, .type = "chest", .variant = {}, .skin = {}, .contents = {CoinReward(50)}}}},
            {0, {CoinReward(70)}}};
        content->GameContent(&MetaQuestSettings::waterTileQuest) = {settings, {}};
        Use("config", "MetaQuestConfig", R"({"_quests": [
            {"_id": 1, "_tilesNeeded": 5, "_timer": {"days": 2}},
            {"_id": 2, "_tilesNeeded": 5, "_timer": {"days": 2}},
            {"_id": 3, "_tilesNeeded": 12, "_timer": {"days": 2}}
        ]})");
        quest->FetchQuestData({});
        GoTo(LevelWithWater);
    }
    void GoTo(int level) {
        features->Resolve<LevelFeature>()->SetLevel(level);
        LetItLoad();
    }
    /// As the level's end does it, with water on so many tiles.
    void Win(int tiles) {
        gameplay->CollectedWaterTiles = tiles;
        user->SaveTogether([this] { gameplay->OnLevelEnded.Raise(true); });
    }
    const MetaQuestState& State() const { return quest->State(); }

    static constexpr int LevelWithWater = 22, DryLevel = 21;

    MetaQuestFeature* quest = nullptr;
};

TEST_F(MetaQuestTest, PaysEachQuestInTheSaveThatBeginsTheNextOne) {
    ASSERT_TRUE(quest->IsActiveQuest());
    gameplay->CollectedWaterTiles = 4;
    gameplay->OnLevelEnded.Raise(false);
    EXPECT_EQ(State().availableWaterTiles, 0) << "a lost level brings none";
    Win(4);
    EXPECT_EQ(Stored<MetaQuestRecord>().quest.availableWaterTiles, 4)
        << "a killed game brings them to the quest later";
    quest->UpdateQuestProgress();
    Win(3);
    // Whatever a killed game finds, the quest is unpaid and open, or paid and over.
    std::vector<std::pair<int, int64_t>> found;
    const auto look = [&] { found.emplace_back(Stored<MetaQuestRecord>().quest.questId, CoinsOf(Stored())); };
    const Subscription payments = inventory->Subscribe(ItemType::Coins, [&](BaseItemFeature&) { look(); });
    quest->UpdateQuestProgress();
    look();
    quest->UpdateQuestProgress();
    look();
    EXPECT_EQ(found, (std::vector<std::pair<int, int64_t>>{{1, 1000}, {2, 1100}, {2, 1100}}));
    EXPECT_EQ(State().collectedTiles, 1) << "what was too much counts for the next one";
    EXPECT_TRUE(Stored().pendingGrants.empty()) << "plain coins need no chest";

    Win(5);
    quest->UpdateQuestProgress();
    EXPECT_EQ(State().questId, 2) << "the lobby still shows the one before";
    EXPECT_FALSE(quest->TryGetMilestoneProgress());
    core.Step(1.1f);
    EXPECT_EQ(quest->TryGetMilestoneProgress()->Update, 5);
    quest->UpdateQuestProgress();
    EXPECT_EQ(State().questId, 3);
    EXPECT_EQ(CoinsOf(Stored()), 1150);
    EXPECT_EQ(Stored().pendingGrants.size(), 1u);
    EXPECT_EQ(State().collectedTiles, 3);
}

TEST_F(MetaQuestTest, TheLobbyHearsOfWhatATesterAdds) {
    int shown = 0;
    const Subscription changes = quest->OnStartNewQuest.Add([&] { shown = State().collectedTiles; });
    quest->Commands().front().run("2");
    EXPECT_EQ(shown, 2);
}

TEST_F(MetaQuestTest, PaysAQuestThatWasFullFromTheBeginning) {
    Win(10);
    quest->UpdateQuestProgress();
    core.Step(1.1f);
    ASSERT_EQ(State().collectedTiles, 4);
    quest->BringCollectedTiles([] {});
    EXPECT_EQ(State().questId, 3);
    EXPECT_EQ(CoinsOf(Stored()), 1150);
}

TEST_F(MetaQuestTest, CountsWhatBeginnersHaveWonWithoutAShow) {
    int flights = 0;
    quest->FlyCollectedTiles = [&](const std::function<void()>& onLanded) {
        ++flights;
        onLanded();
    };
    for (const int expected : {0, 1}) {
        Win(1);
        quest->BringCollectedTiles([] {});
        EXPECT_EQ(flights, expected);
        EXPECT_EQ(State().collectedTiles, expected + 1);
        core.preferences.SetInt("scene_item_tutorial", 1);  // the player has been in the garden
    }
}

TEST_F(MetaQuestTest, CountsAtTheStartWhatWaits) {
    Win(6);
    quest->FetchQuestData({});
    LetItLoad();
    EXPECT_EQ(State().questId, 2);
    EXPECT_EQ(CoinsOf(Stored()), 1100);
}

TEST_F(MetaQuestTest, RunsOutAndBeginsAnewWhereThereIsWater) {
    Win(2);
    quest->UpdateQuestProgress();
    GoTo(DryLevel);
    core.Step(3 * 86'400.0f);
    EXPECT_FALSE(quest->IsActiveQuest());
    EXPECT_EQ(State().questId, 1);
    Win(1);
    GoTo(LevelWithWater);
    EXPECT_TRUE(quest->IsActiveQuest());
    EXPECT_EQ(State().questId, 2);
    EXPECT_EQ(State().collectedTiles + State().availableWaterTiles, 0);
    EXPECT_EQ(CoinsOf(Stored()), 1000);
}

/// What was won before the first quest's time ran out in a level without water, and what after it.
struct QuestEnd {
    int inTime, late;
    int64_t coins;
};

class MetaQuestEndTest : public MetaQuestTest, public testing::WithParamInterface<QuestEnd> {};

TEST_P(MetaQuestEndTest, PaysOnceOrNotAtAll) {
    GoTo(DryLevel);
    Win(GetParam().inTime);
    core.Step(3 * 86'400.0f);
    Win(GetParam().late);
    for (int i = 0; i < 2; ++i) {
        GoTo(LevelWithWater);
        quest->UpdateQuestProgress();
        EXPECT_EQ(CoinsOf(Stored()), GetParam().coins);
        EXPECT_EQ(State().questId, 2);
    }
}

INSTANTIATE_TEST_SUITE_P(All, MetaQuestEndTest,
                         testing::Values(QuestEnd{6, 0, 1100}, QuestEnd{5, 1, 1100}, QuestEnd{5, 0, 1000}));

TEST_F(MetaQuestTest, LastQuestIsFollowedByAnyOfThem) {
    for (int i = 0; i < 20; ++i) {
        Win(100);
        quest->UpdateQuestProgress();
        core.Step(1.1f);
        ASSERT_TRUE(quest->IsActiveQuest()) << i;
    }
}

}  // namespace
}  // namespace vantrel

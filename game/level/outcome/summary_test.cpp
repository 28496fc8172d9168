#include <gtest/gtest.h>

#include "engine/records/json.h"
#include "game/level/levels/level_drawing.h"
#include "game/level/outcome/are_you_sure_popup.h"
#include "game/level/outcome/egs_progress_view.h"
#include "game/level/outcome/egs_surprise_progress_view.h"
#include "game/level/outcome/hold_to_see_board_view.h"
#include "game/level/outcome/level_processor_feature.h"
#include "game/level/outcome/milestone_choice.h"
#include "game/level/outcome/summary_records.h"
#include "game/level/play/shipped_content_fixture.h"
#include "game/level/special/ftue_feature.h"
#include "test_support/screen_services.h"

namespace vantrel {
namespace {

struct FakeEvent : IMilestoneProgress {
    explicit FakeEvent(FeatureType type) : type(type) {}
    FeatureType MilestoneFeature() const override { return type; }
    std::optional<MilestoneProgressData> TryGetMilestoneProgress() const override {
        if (!isOn) return {};
        return MilestoneProgressData{.Icon = {}, .Current = 3, .Target = 10, .Update = update, .Reward = {}};
    }
    const FeatureType type;
    bool isOn = true;
    int update = 0;
};

class MilestoneChoiceTest : public testing::Test {
protected:
    /// Which event the next summary shows.
    FeatureType Shown() {
        MilestoneProgressData shown = ChooseMilestone({&quest, &symbols, &collector}, settings, sticky);
        for (const FakeEvent* event : {&quest, &symbols, &collector}) {
            if (shown.Target > 0 && shown.Update == event->update && event->isOn) return event->type;
        }
        return FeatureType::None;
    }

    FakeEvent quest{FeatureType::MetaQuestFeature}, symbols{FeatureType::YinYangFeature},
        collector{FeatureType::TheCollectorFeature};
    EndGameSummaryNextRewardData settings{.active = true,
                                          .levelsWithNoProgressForTargetSwitch = 3,
                                          .animationThresholdInPercent = 0,
                                          .targetPriority = {"theCollector", "YinYang", "yinYang"}};
    StickyMilestoneData sticky;
};

TEST_F(MilestoneChoiceTest, PrefersWhatTheLevelHasBroughtForward) {
    quest.update = 9;  // the server does not name it
    symbols.update = 2;
    EXPECT_EQ(Shown(), FeatureType::YinYangFeature);
    EXPECT_EQ(sticky.lastStickyMilestoneFeature, FeatureType::YinYangFeature);
}

TEST_F(MilestoneChoiceTest, RemembersNothingWithoutProgress) {
    symbols.isOn = quest.isOn = false;
    EXPECT_EQ(Shown(), FeatureType::TheCollectorFeature);
    EXPECT_EQ(sticky.lastStickyMilestoneFeature, FeatureType::None);
    collector.isOn = false;
    EXPECT_EQ(Shown(), FeatureType::None);
}

TEST_F(MilestoneChoiceTest, StaysWithAnEventUntilItGetsNoFurther) {
    symbols.update = 2;
    Shown();
    symbols.update = 0;
    collector.update = 5;
    quest.update = 7;
    for (const int counter : {1, 2}) {
        EXPECT_EQ(Shown(), FeatureType::YinYangFeature);
        EXPECT_EQ(sticky.noUpdatesCounter, counter);
    }
    EXPECT_EQ(Shown(), FeatureType::YinYangFeature) << "the third time is the last one";
    EXPECT_EQ(Shown(), FeatureType::TheCollectorFeature);

    settings.levelsWithNoProgressForTargetSwitch = 0;
    collector.update = 0;
    symbols.update = 2;
    for (int i = 0; i < 9; ++i) EXPECT_EQ(Shown(), FeatureType::TheCollectorFeature) << "for ever";
    collector.isOn = false;
    EXPECT_EQ(Shown(), FeatureType::YinYangFeature) << "but not when it is over";
}

TEST_F(MilestoneChoiceTest, TellsOfAllThatWasCollectedOnce) {
    symbols.update = 2;
    const auto added = [&](FeatureType feature) {
        return FindFurtherProgress({&quest, &symbols, &collector}, feature, FeatureType::TheCollectorFeature)
            .Update;
    };
    EXPECT_EQ(added(FeatureType::YinYangFeature), 2);
    EXPECT_EQ(added(FeatureType::MetaQuestFeature), 0) << "nothing new";
    collector.update = 5;
    EXPECT_EQ(added(FeatureType::TheCollectorFeature), 0) << "shown already";
}

TEST(SummaryTest, BarsAreFullOnlyAtTheirTarget) {
    const struct {
        int progress;
        float fill;
    } cases[] = {{0, 0}, {1, 0.1f}, {5, 0.5f}, {6, 0.573f}, {9, 0.792f}, {10, 1}, {13, 1}};
    for (const auto& [progress, fill] : cases)
        EXPECT_NEAR(GetBarFillAmount(progress, 10, 0.865f), fill, 1e-4) << progress;
}

TEST(SummaryTest, EachLevelOnTheWayToAGiftStampsASlot) {
    const EndGameSummaryNextSurpriseData settings{
        .active = true, .displayThresholdInLevel = 4, .animationThresholdInLevel = 0};
    const struct {
        int giftLevel;
        std::optional<int> stamped;
    } cases[] = {{0, {}}, {20, {}}, {21, 4}, {23, 2}, {24, 1}, {25, {}}};
    for (const auto& [giftLevel, stamped] : cases)
        EXPECT_EQ(StampedBefore(20, giftLevel, 5, settings), stamped) << giftLevel;
    EXPECT_EQ(StampedBefore(20, 21, 5, {}), std::nullopt) << "switched off";
}

class HoldToSeeBoardTest : public testing::Test {
protected:
    void Tap(Vec2 place) {
        game.input.PointerDown(game.scene, place);
        game.input.PointerUp(game.scene, place);
    }

    ScreenServices game{{{"Popup", R"({
        "HoldToSeeBoardView": {"_canvasGroup": "look"},
        "children": [
            {"name": "beside", "size": [20, 20], "TouchArea": {}},
            {"name": "look", "CanvasGroup": {}, "children": [
                {"name": "offer", "position": [3, 0], "size": [2, 2], "TouchArea": {}, "Button": {}}]}]})"}},
                        {[](auto& classes) { classes.push_back(&ClassOf<HoldToSeeBoardView>()); }}};
    SceneObject& popup = *game.views.Create(game.scene, "Popup", nullptr);
    const Vec2 beside{-3, 0}, button{3, 0};
    int paid = 0;
    const Subscription pay = popup.Find("look/offer")->Get<Button>()->AddListener([this] { ++paid; });
};

TEST_F(HoldToSeeBoardTest, APinchPaysForNothing) {
    for (const auto& [first, second] : {std::pair(button, beside), std::pair(beside, button)}) {
        game.input.PointerDown(game.scene, first);
        game.Frames(1);
        game.input.PointerReplaced(game.scene, second);
        Tap(second);
        EXPECT_EQ(paid, 0);
        game.Seconds(1);
    }
    Tap(button);
    EXPECT_EQ(paid, 1);
}

TEST_F(HoldToSeeBoardTest, WhatIsNotSeenIsNotPaid) {
    game.input.PointerDown(game.scene, beside);
    game.Seconds(1);
    game.input.PointerReplaced(game.scene, button);
    for (const int expected : {0, 0, 1}) {
        Tap(button);
        EXPECT_EQ(paid, expected) << "it comes back while somebody goes on tapping";
        game.Seconds(0.15f);
    }
}

TEST(GiveUpTest, AsksOnceForAllFindsAndThenForEachProgress) {
    const LossWarning heart{"heart", {}}, water{"water", {}, 3}, boost{"boost", "petals"},
        streak{"pagoda", "wins"};
    const struct {
        std::vector<LossWarning> losses;
        std::vector<size_t> things;
    } cases[] = {
        {{heart}, {1}}, {{heart, water, boost, streak}, {2, 1, 1}}, {{boost, streak}, {1, 1}}, {{}, {}}};
    for (const auto& [losses, things] : cases) {
        SCOPED_TRACE(losses.size());
        std::vector<size_t> asked;
        for (const auto& question : QuestionsOf(losses)) asked.push_back(question.size());
        EXPECT_EQ(asked, things);
    }
}

TEST(SummaryTest, FindsTheNewMechanicAndTheGiftOfALevel) {
    const auto isNew = [](SpecialTileType kind) { return kind != SpecialTileType::Flipped; };
    LevelData level;
    level.BoardsList.resize(2);
    auto& tiles = level.BoardsList[0].TilesList;
    tiles.resize(4);
    tiles[1].SpecialTileType = SpecialTileType::Flipped;
    tiles[2].SpecialEffects = {SpecialTileEffect::Frozen};
    tiles[3].SpecialTileType = SpecialTileType::Gift;
    level.BoardsList[1].TilesList.resize(1);
    level.BoardsList[1].TilesList[0].SpecialTileType = SpecialTileType::Key;

    EXPECT_TRUE(CheckLevelMechanics(level, isNew).HasGift);
    EXPECT_EQ(CheckLevelMechanics(level, isNew).NewMechanic, SpecialTileType::Frozen);
    tiles.erase(tiles.begin() + 2, tiles.end());
    EXPECT_FALSE(CheckLevelMechanics(level, isNew).HasGift);
    EXPECT_EQ(CheckLevelMechanics(level, isNew).NewMechanic, SpecialTileType::Undefined);
}

/// A level explains one new kind, so the other one is still new in the next.
TEST_F(ShippedContentTest, OfTwoNewKindsTheSecondIsAnnouncedForTheNextLevel) {
    auto& guide = Add<FTUEFeature>();
    features->Inject<LevelProcessorFeature>(std::make_shared<LevelProcessorFeature>(core.preferences));
    const std::string level =
        ToJson(ReadLevelFile(R"({"boards": [{"icons": 1, "layers": [["*c", "fff", "o"]]}]})"));
    for (const char* name : {"lvl_30", "lvl_31"}) Use("levels", name, level);
    LoadPlayer();
    guide.FetchData({});
    LetItLoad();
    auto* levels = features->Resolve<LevelFeature>();
    levels->SetLevel(30);
    for (int i = 0; i < 40; ++i) LetItLoad();
    levels->SetLevel(31);
    const LevelOutlook& outlook = features->Resolve<LevelProcessorFeature>()->OutlookBeforeWin();
    EXPECT_EQ(outlook.NextNewMechanicLevel, 31);
    EXPECT_EQ(outlook.NextNewMechanicType, SpecialTileType::Chain);
}

}  // namespace
}  // namespace vantrel

#include "content/checker/content_check.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "content/checker/code_texts.h"
#include "content/checker/file_in_hand.h"
#include "content/checker/view_check.h"
#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "game/shell/start/vantrel_client.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The tests run in the folder of the build.
constexpr char Content[] = "../../content", Packed[] = "packed";

TEST(ContentCheckTest, OurOwnContentIsSound) {
    EXPECT_THAT(ContentCheck::FindFaults(Content, Packed), IsEmpty());
}

// Each of these mistakes was once ignored, and cost players their rewards or the game its income.
TEST(ContentCheckTest, SlipsAreToldWithTheirPlace) {
    const struct {
        std::string file, text, fault;
    } cases[] = {
        {"config/FeatureConfigs/PowerUpsConfig.json", "{\"_powerUpUnlockDatas\": [\n {\"BuyPrize\": {}}]}",
         ":2: unknown key \"BuyPrize\""},
        {"config/ZenBoostConfig.json", "{\n\n\"_levle\": 3}", ":3: unknown key \"_levle\""},
        {"config/ClientConfig.json", "{\n\"_uniqueID\": 5}",
         ":2: expected a text, not a number in _uniqueID"},
        {"config/Common/SuondConfig.json", "{}", "unknown file name"},
        {"server/features.json", "{\n\"undoo\": {}}", ":2: unknown key \"undoo\""},
        {"server/features.json", "{\"shop\": {\n\"data\": {},\n\"data\": {}}}",
         ":2: \"data\" stands here twice"},
        {"server/features.json",
         "{\"initialInventory\": {\"data\": {\"items\": [\n{\"type\": \"coins\", \"amount\": 3}]}}}",
         ":2: there is nothing called \"coins\" to give"},
        {"server/features.json", "{\"shopProducts\": [{\"items\": [\n{\"tpye\": \"coin\", \"amount\": 3}]}]}",
         ":2: unknown key \"tpye\""},
        {"server/features.json", "{\"initialInventory\": {\"cycle\": {\n\"dyas\": 3}}}",
         ":2: unknown key \"dyas\""},
        {"server/features.json", "{\n\"winStreak\": {\"cycle\": {\"days\": 7, \"pauseHours\": 48}}}",
         ":2: \"winStreak\" can't have a pause"},
        {"server/features.json", "{\n\"weeklyLeaderboard\": {\"cycle\": {\"days\": 7, \"startDay\": 6}}}",
         ":2: the weekly contest always goes from Monday"},
        {"server/features.json", "{\"powerups\": {\"data\": {\"undo\": {\"unlockLevel\": 3}}}}",
         ":1: there is no \"powerups/data/undo/price\""},
        {"server/features.json", "{\"initialInventory\": {\"cycle\": {\"days\": 0}}}",
         ":1: \"days\" is how long"},
        {"server/features.json", "{\"initialInventory\": {\"cycle\": {\"days\": 7,\n\"startDay\": 9}}}",
         ":2: \"startDay\" is a day from 0 for Monday"},
        {"server/features.json", "{\"initialInventory\": {\"cycle\": {\"days\": 3,\n\"startDay\": 4}}}",
         ":2: only whole weeks begin on the same day"},
        {"server/features.json", "{\"initialInventory\": {\"cycle\": {\"days\": 1,\n\"pauseHours\": 24}}}",
         ":2: \"pauseHours\" are the last ones"},
        {"server/letters.json",
         R"({"messages": [{"id": "a", "args": {"items": [{"type": "powerup", "variant": "undoo"}]}}]})",
         ":1: there is nothing called \"powerup\" with the variant \"undoo\" to give"},
        {"server/letters.json",
         R"({"messages": [{"id": "a", "args": {"items": [{"type": "chest", "amount": 2}]}}]})",
         ":1: each chest needs an entry of its own"},
        {"server/features.json",
         "{\"initialInventory\": {\"data\": {\"items\": [\n{\"type\": \"coin\",\n \"amount\": -3}]}}}",
         ":3: expected 0 or more in amount"},
        {"server/letters.json",
         "{\"messages\": [{\"id\": \"a\", \"args\": {\"items\": [{\"type\": \"coin\",\n\"amount\": 0}]}}]}",
         ":2: \"amount\" is one at least"},
        {"server/letters.json", "{\"messages\": [{\"id\": \"a\",\n\"titel\": \"Hello\"}]}",
         ":2: unknown key \"titel\""},
        {"server/letters.json", "{\"messages\": [\n{\"id\": \"a\", \"type\": \"freebe\"}]}",
         ":2: there is no such member: \"freebe\""},
        {"server/letters.json", "{\"messages\": [{\"id\": \"a\"},\n{\"id\": \"a\"}]}",
         ":2: a letter needs an \"id\" of its own"},
        {"server/features.json", "{\"shop\": {\"data\": {\"bundles\": [\n{\"shopProduct\": \"tresure\"}]}}}",
         ":2: there is no product called \"tresure\""},
        {"server/features.json",
         "{\"shop\": {\"data\": {\"bundles\": [\n{\"packPrefab\": \"TresurePack\"}]}}}",
         ":2: there is no view called \"TresurePack\""},
        {"server/features.json",
         "{\"shopProducts\": [{\"id\": \"hour\", \"price\": 3,\n\"priceType\": \"coin\"}]}",
         ":2: a product needs the \"priceType\""},
        {"server/features.json",
         "{\"interstitialAds\": {\"data\": {\"placements\": {\"preGames\": {\"specificLevels\": "
         "[\n{\"from\": 16}]}}}}}",
         ":2: this ends before it begins"},
        {"server/features.json", "{\"shopProducts\": [\n{\"id\": \"coins_1000\", \"priceType\": \"store\"}]}",
         ":2: this gives nothing"},
        {"server/features.json", "{\"initialInventory\": {\"data\": {\"items\": [\n{\"type\": \"coin\"}]}}}",
         ":2: how much of it?"},
        {"server/features.json",
         "{\"theCollector\": {\"data\": {\"tiers\": [\n{\"collectAmount\": 45, \"reward\": {\"type\": "
         "\"coin\", \"amount\": 5}}]}}}",
         ":2: expected 1 or more in durationInMin"},
        {"server/features.json",
         "{\"fortuneCookiesV2\": {\"data\": {\"levels\": [{}, {}],\n\"listOfRewards\": "
         "[{\"from\": 1, \"to\": 1, \"items\": [{\"chance\": 1}]}]}}}",
         ":2: there are no prizes in round 2"},
        {"server/features.json",
         "{\"fortuneCookiesV2\": {\"data\": {\"levels\": [\n{\"blackCatChance\": 20}]}}}",
         ":2: expected 1 at most in blackCatChance"},
        {"server/features.json",
         "{\"shopProducts\": [{\"items\": [{\"type\": \"coin\", \"amount\": 500}],\n\"valueText\": "
         "\"1000\"}]}",
         ":2: \"valueText\" promises 1000"},
        {"server/features.json",
         "{\"shopProducts\": [{\"items\": [{\"type\": \"coin\", \"amount\": 500}],\n"
         "\"firstPurchase\": {\"valueText\": \"750\"}}]}",
         ":2: \"valueText\" promises 750"},
        {"server/features.json", "{\"uiTriggers\": {\"data\": {\"triggers\": [\n{\"type\": \"RateUs\"}]}}}",
         ":2: there is no trigger called \"RateUs\""},
        {"server/features.json",
         "{\"dailyChallenge\": {\"data\": {\"levelTimeSeconds\": 5,\n\"unlockLevel\": 4}}}",
         ":2: nobody can win in 5 seconds"},
        {"server/features.json",
         "{\"levelRewards\": {\"data\": {\"levels\": [{\"range\": {\"from\": 1, \"to\": 5}},\n{\"range\": "
         "{\"from\": 7, \"to\": 9}}]}}}",
         ":2: level 6 pays nothing"},
        {"server/features.json",
         "{\"levelRewards\": {\"data\": {\"levels\": [\n{\"range\": {\"from\": 7, \"to\": 150}}, {\"range\": "
         "{\"from\": 1, \"to\": 9}}]}}}",
         ":2: levels from 151 on pay nothing"},
        {"server/features.json",
         "{\"fragmentsOfClarity\": {\"data\": {\"puzzles\": [\n{\"pieceCount\": 9, \"puzzleName\": "
         "\"puzzle_kio\"}]}}}",
         ":2: there is no picture called \"puzzle_kio\""},
        {"server/letters.json", "{\"messages\": [\n{\"id\": \"a\", \"title\": \"Hello\"}]}",
         ":2: a letter needs a \"type\""},
        {"config/FeatureConfigs/LevelFeatureConfig.json",
         "{\n\"RealLevelsRange\": {\"x\": 9, \"y\": 3},\n\"RandomSeed\": 5}",
         ":2: this ends before it begins"},
        {"config/FeatureConfigs/LevelFeatureConfig.json", "{\n\"RealLevelsRange\": {\"x\": 3, \"y\": 9}}",
         ":2: there is no level called \"lvl_9\""},
        {"config/FeatureConfigs/SamuraiBlitzFeatureConfig.json", "{\n\"_levelsAmount\": 10}",
         ":2: there is no level called \"sb_lvl_10\""},
        {"config/FeatureConfigs/PowerUpsConfig.json",
         "{\"_powerUpUnlockDatas\": [{\"BuyPowerupPackage\": {\"_undoPowerUps\": [\n{\"_amount\": 0}]}}]}",
         ":2: \"_amount\" is one at least"},
        {"config/FeatureConfigs/LunarSaleConfig.json",
         "{\"ExactTimes\": [\n{\"StartDay\": 20, \"StartMonth\": 12, \"EndDay\": 5, \"EndMonth\": 1}]}",
         ":2: it ends before it begins"},
        {"config/FeatureConfigs/LunarSaleConfig.json", "{\n\"UnlockFrameName\": \"profile_frame_mon\"}",
         ":2: there is no frame to unlock called"},
        {"config/FeatureConfigs/LifeItemConfig.json", "{\n\"_lifeRecurrenceTime\": 0}",
         ":2: a life needs a second at least"},
        {"config/MetaQuestConfig.json",
         "{\"_quests\": [\n{\"_id\": 2, \"_tilesNeeded\": 6, \"_timer\": {\"days\": 2}}]}",
         ":2: quests are numbered from 1 to 1"},
        {"config/MetaQuestConfig.json", "{\"_quests\": [{\"_id\": 1,\n\"_tilesNeeded\": 6}]}",
         ":1: a quest needs some time"},
        {"config/DynamicDifficultyConfig.json", "{\"modifiers\": [\n{\"type\": \"purchases\"}]}",
         ":2: there is no condition called \"purchases\""},
        {"config/DefaultLevelConfig.json", "{\"_playOnPriceTiers\": [600,\n -900]}",
         ":2: expected 0 or more in _playOnPriceTiers"},
        {"config/FeatureConfigs/PowerUpsConfig.json",
         "{\"_powerUpUnlockDatas\": [\n {\"BuyPrice\": {\"_coins\": []}}]}", ":2: \"_coins\" is empty"},
        {"config/development/HTTPServiceConfig.json", "{\"RequestConfig\": {\n\"TimeoutMS\": 6}}",
         ":2: \"TimeoutMS\" goes from 200 to 60000 milliseconds"},
        {"config/Common/SocketConfig.json", "{\n\"EmitRetryCount\": 51}",
         ":2: \"EmitRetryCount\" goes from 0"},
        {"config/UserStateConfig.json", "{\"_defaultUserStateData\": {\n\"zenBoostDaat\": {}}}",
         ":2: unknown key \"zenBoostDaat\""},
        {"config/Common/LocalizationConfig.json",
         "{\"VocabularyInfos\": [\n{\"Language\": \"DE\", \"Asset\": \"DEU\"}]}",
         ":2: there is no language called \"DEU\""},
        {"config/FTUEConfig.json", "{\"_specialTileTooltipHintPairs\": [\n{\"TooltipText\": \"Tap hree\"}]}",
         ":2: no language has \"Tap hree\""},
        {"texts/EN.json", "{\"LocalizedStrings\": [\n{\"Key\": \"Garden\", \"Valeu\": \"Garden\"}]}",
         ":2: unknown key \"Valeu\""},
        {"texts/EN.json", "{\"LocalizedTexts\": [{\"Key\": \"Garden\"}]}",
         ":1: unknown key \"LocalizedTexts\""},
        {"texts/EN.json", R"({"LocalizedStrings": [{"Key": "Garden", "Value": ""}]})", ":1: a text needs"},
        {"texts/EN.json", R"({"LocalizedStrings": [{"Key": "Level {0}", "Value": "Level {0"}]})",
         ":1: \"Level {0\" has incorrect brackets count"},
        {"texts/EN.json", R"({"LocalizedStrings": [{"Key": "Level {0}", "Value": "Level"}]})",
         ":1: \"Level\" needs the same places"},
        {"texts/EN.json", R"({"LocalizedStrings": [{"Key": "A", "Value": "B"}, {"Key": "A", "Value": "C"}]})",
         ":1: \"A\" stands here twice"},
        {"clips/RiseIn.json", "{\"tracks\": {\n\"sclae\": [[0, 1]]}}", ":2: \"sclae\" is no property"},
        {"clips/RiseIn.json", "{\n\"lenght\": 1}", ":2: unknown key \"lenght\""},
        {"look/colours.json", "{\"ink\": \"#5B3A26\",\n\"paper\": \"#FFF9E\"}", ":2: invalid value"},
        {"sounds/sfx_win.json", "{\n\"volume\": 34}", ":2: expected 1 at most in volume"},
        {"music/music_win.json", "{\"tracks\": [\n{\"volum\": 1}]}", ":2: unknown key \"volum\""},
    };
    for (const auto& [file, text, fault] : cases) {
        const TempFolder folder;
        WriteFile(folder.path / file, text);
        ContentCheck check(folder.path);
        check.CheckTexts();
        check.CheckLookAndSound();
        check.CheckConfigurations();
        check.CheckServer();
        EXPECT_THAT(check.Faults(), Contains(HasSubstr(file + (fault[0] == ':' ? "" : ": ") + fault)));
    }
}

TEST(ContentCheckTest, WhatMayBeMeantIsNoSlip) {
    const std::string items =
        R"("items": [{"type": "coin", "amount": 3000}, {"type": "coin", "amount": 1500}])";
    const auto pack = [&](const std::string& text) {
        return R"({"shopProducts": [{"id": "a", "priceType": "coins", "price": 5, "valueText": ")" + text +
               "\", " + items + "}]}";
    };
    for (const std::string& features :
         {std::string(R"({"initialInventory": {"data": {"items": [{"type": "coin", "amount": 0}]}}})"),
          pack("+50%"), pack("3000 + 1500"), pack("1,500"), pack("4,500")}) {
        const TempFolder folder;
        WriteFile(folder.path / "server/features.json", features);
        WriteFile(folder.path / "server/letters.json", "{}");
        ContentCheck check(folder.path);
        check.CheckServer();
        EXPECT_THAT(check.Faults(), Each(HasSubstr("there is no \""))) << features;  // the usual prices
    }
}

TEST(ContentCheckTest, ARopeRunsOnlyOverPicturesThatHangOnIt) {
    const struct {
        const char* rows;
        bool isSound;
    } cases[] = {{R"("xox")", false},     {R"("x.x", "o")", true},       {R"("xxo")", true},
                 {R"("xxx")", true},      {R"("x.", ".x", "o")", true},  {R"("x..", "oooo", "..x")", false},
                 {R"("xyyx.oo")", false}, {R"("xo", "xo", "oo")", true}, {R"("x", "o", "x")", false}};
    for (const auto& [rows, isSound] : cases) {
        const TempFolder folder;
        WriteFile(folder.path / "levels/lvl_1.json",
                  R"({"boards": [{"icons": 1, "layers": [[)" + std::string(rows) + "]]}]}");
        ContentCheck check(folder.path);
        check.CheckLevels();
        EXPECT_EQ(check.Faults().empty(), isSound) << rows;
    }
}

TEST(ContentCheckTest, ACrashNamesTheFileInHand) {
    const auto crash = [] {
        const FileInHand inHand("views/Shop.json");
        std::abort();
    };
    EXPECT_EXIT(crash(), testing::KilledBySignal(SIGABRT), "views/Shop.json: the game crashes");
}

// With these settings, players could never finish.
TEST(ContentCheckTest, SettingsFitTheirViews) {
    Runtime runtime({.data = {}, .content = Packed, .arguments = {}, .isVisible = false, .isStepped = true});
    VantrelClient::AddComponents(runtime);
    const TempFolder folder;
    std::string packs = "{}";
    const auto faults = [&](const std::string& items, const std::string& tiles) {
        const std::filesystem::path settings = folder.path / "config/FeatureConfigs";
        WriteFile(settings / "SceneConfigurations.json",
                  "{\"_sceneConfigs\": [{\"sceneId\": 1, \"itemConfigs\": [\n" + items + "]}]}");
        WriteFile(settings / "TilesOfFortuneConfig.json",
                  R"({"TileSets": [{"AppearCount": 2}, {"AppearCount": )" + tiles + "}]}");
        WriteFile(folder.path / "server/features.json", "{\"shop\": {\"data\": " + packs + "}}");
        ContentCheck check(folder.path);
        check.CheckWhatViewsShow(runtime);
        return check.Faults();
    };
    const std::string lantern = R"({"id": 2, "price": 6})";
    EXPECT_THAT(faults(lantern + R"(,{"id": 3, "price": 9, "dependencies": [2]})", "10"), IsEmpty());
    EXPECT_THAT(faults(lantern + ",\n{\"id\": 66, \"price\": 9}", "10"),
                ElementsAre(HasSubstr("json:3: scene_view_1.json has no place for number 66")));
    EXPECT_THAT(faults(lantern + ",{\"id\": 3, \"price\": 9,\n\"dependencies\": [22]}", "10"),
                ElementsAre(HasSubstr("json:3: number 3 needs number 22")));
    EXPECT_THAT(faults(lantern + ",{\"id\": 3, \"removedItems\": [7]}", "10"),
                ElementsAre(HasSubstr("json:2: there is no number 7 to make room")));
    EXPECT_THAT(faults(lantern, "9"), ElementsAre(HasSubstr("shows 12 tiles, and here are only 11")));
    packs =
        R"({"bundles": [{"packPrefab": "TreasurePack"}, {"packPrefab": "ShopBullet", "bulletPrefab": "ShopBullet"}],
"categories": [{"name": "PowerUps", "packs": [{"packPrefab": "PowerUpPack", "popupPrefab": "ShopPopup"}]}]})";
    EXPECT_THAT(faults(lantern, "10"),
                ElementsAre(HasSubstr("the shop's groups are"), HasSubstr("ShopPopup shows something else"),
                            HasSubstr("ShopBullet shows something else"), HasSubstr("needs a dot")));
    packs = "{}";
    runtime.views.Replace(
        "scene_view_1",
        R"({"SceneView": {}, "children": [{"position": [900, 0], "SceneItemView": {"_itemId": 2}}]})");
    EXPECT_THAT(faults(lantern, "10"), ElementsAre(HasSubstr("json:2: number 2 lies outside of the screen")));
}

TEST(ContentCheckTest, SlipsInViewsAreToldWithTheirPlace) {
    Runtime runtime({.data = {}, .content = Packed, .arguments = {}, .isVisible = false, .isStepped = true});
    VantrelClient::AddComponents(runtime);
    const struct {
        std::string text, fault;
    } cases[] = {
        {R"("ActionButton": {"_actionType": "ClosePopop"})", "there is no action called \"ClosePopop\""},
        {R"("TimerTextMesh": {"_timerFormatter": {"UseSufix": true}})", "\"UseSufix\" is no field of"},
        {R"("TimerTextMesh": {"_timerFormatter": {"PrimaryTextFormater": "{x} min {2}"}})", "{x} is none of"},
        {R"("Button": {"_onClick": [{"methd": "Open"}]})", "\"methd\" is no field of"},
        {R"("Label": {"_color": "#ink", "_color": "#paper"})", "\"_color\" stands here twice"},
        {R"("Label": {"_color": "#inkk"})", "there is no colour called \"inkk\""},
        {R"("Label": {"_font": "RockRoll"})", "there is no font called \"RockRoll\""},
        {R"("FortuneCookieCat": {"_pickCallouts": ["One moer?"]})", "no language has \"One moer?\""},
        {R"("SoundTransition": {"_inSound": "sfx_wni"})", "there is no sound called \"sfx_wni\""},
        {R"("SoundPlayer": {"_audioClips": [{"Clip": "sfx_wni"}]})", "there is no sound called \"sfx_wni\""},
        {R"("Animator": {"_clips": {"Win": "PandaWni"}})", "there is no motion called \"PandaWni\""},
        {R"("Animator": {"_startState": "Snooze"})", "there is no motion called \"Snooze\""},
        {R"("RewardFlight": {"_flight": {"_effectDuration": -1}})", "\"_effectDuration\" can't be less than"},
        {R"("ScaleTransition": {"_animateTime": 0})", "\"_animateTime\" needs some time"},
        {R"("ExtendedButton": {"PunchScale": [3, 3]})", "\"PunchScale\" counts only beside"},
    };
    for (const auto& [text, fault] : cases) {
        const TempFolder folder;
        WriteFile(folder.path / "views/A.json", "{\n" + text + "}");
        ContentCheck check(folder.path);
        check.CheckViews(runtime);
        EXPECT_THAT(check.Faults(), Contains(HasSubstr("A.json:2: " + fault)));
    }
}

TEST(ViewCheckTest, FindsMistakesThatOnlyShowOnceAViewIsAwake) {
    Runtime runtime({.data = {}, .content = Packed, .arguments = {}, .isVisible = false, .isStepped = true});
    VantrelClient::AddComponents(runtime);
    const Languages languages{{"EN", {{"Go!", "Go!"}}}, {"DE", {{"Go!", "Auf geht es!"}}}};
    const struct {
        std::string text, fault;
    } cases[] = {
        {R"("ExtendedText": {"_localizationKey": "Goo!"})", ":2: no language has \"Goo!\""},
        {R"("size": [90, 40], "ExtendedText": {"_localizationKey": "Go!", "_minFontSize": 30})",
         ":2: there is no room for \"Auf geht es!\""},
        {R"("UIRefreshView": {"_loadingRect": "a"})", ": a UIRefreshView needs a ScrollArea"},
        {R"("TextContextField": {"_key": "a"})", ": A waits for a context"},
        {R"("ActionButton": {"_actionType": "ClosePopup", "_onClick": [{"target": "a", "method": "Open"}]})",
         ": A has both the action ClosePopup and"},
        {R"("ActionButton": {"_graphicScaleGovernor": {"_targets": ["a", "b"]}})",
         ": A scales something twice"},
    };
    for (const auto& [fields, fault] : cases) {
        const TempFolder folder;
        const std::string text =
            "{\n" + fields + R"(, "children": [{"name": "a", "children": [{"name": "b"}]}]})";
        WriteFile(folder.path / "views/A.json", text);
        runtime.views.Replace("A", text);
        const KnownNames names(folder.path);
        ViewCheck check(folder.path, names, languages, runtime);
        check.CheckLife();
        EXPECT_THAT(check.Faults(), ElementsAre(HasSubstr("A.json" + fault)));
    }
}

TEST(ViewCheckTest, WordsInARowHaveItsRoom) {
    Runtime runtime({.data = {}, .content = Packed, .arguments = {}, .isVisible = false, .isStepped = true});
    VantrelClient::AddComponents(runtime);
    const Languages languages{{"EN", {{"Go!", "Go!"}}}, {"DE", {{"Go!", "Auf geht es!"}}}};
    for (const auto& [width, hasRoom] : {std::pair("600", true), std::pair("90", false)}) {
        const TempFolder folder;
        const std::string text = R"({"size": [)" + std::string(width) + R"(, 70],
"LayoutGroup": {"_kind": "Row", "_controlWidth": true},
"children": [{"name": "word", "size": [0, 70], "ExtendedText": {"_localizationKey": "Go!", "_fontSize": 54}}]})";
        WriteFile(folder.path / "views/A.json", text);
        runtime.views.Replace("A", text);
        const KnownNames names(folder.path);
        ViewCheck check(folder.path, names, languages, runtime);
        check.CheckLife();
        EXPECT_EQ(check.Faults().empty(), hasRoom) << width;
    }
}

TEST(CodeTextsTest, AreTextsThatAreShownNotThoseThatAreCompared) {
    const TempFolder folder;
    WriteFile(folder.path / "a.cpp", R"(
        label->Translate(kind == "gift" ? "A gift" : "Two "
                                                     "gifts", {"3"});
        Localized(Name(kind));)");
    const std::vector<CodeText> texts = TextsInCode(folder.path / "a.cpp");
    ASSERT_EQ(texts.size(), 2u);
    EXPECT_TRUE(texts[0].place.ends_with("a.cpp:2"));
    EXPECT_EQ(texts[0].text + texts[1].text, "A giftTwo gifts");
}

TEST(ContentCheckTest, EachLanguageCanBeChosen) {
    Runtime runtime({.data = {}, .content = Packed, .arguments = {}, .isVisible = false, .isStepped = true});
    VantrelClient::AddComponents(runtime);
    const TempFolder folder;
    for (const char* language : {"DE", "EN", "FR", "JP"}) {
        WriteFile(folder.path / "texts" / (std::string(language) + ".json"),
                  R"({"LocalizedStrings": [{"Key": "Go!", "Value": "Go!"}]})");
    }
    WriteFile(folder.path / "config/Common/LocalizationConfig.json",
              "{\n\"VocabularyInfos\": [{\"Language\": \"EN\"}, {\"Language\": \"FR\"}]}");
    ContentCheck check(folder.path);
    check.CheckLanguages(runtime);
    EXPECT_THAT(check.Faults(),
                ElementsAre(HasSubstr(":2: nobody can choose DE"), HasSubstr(":2: nobody can choose FR"),
                            HasSubstr("JP.json: the game can't keep \"JP\"")));
}

TEST(ContentCheckTest, TextsAreNamedThatHaveOtherWordsThanTheirKey) {
    const TempFolder folder;
    WriteFile(folder.path / "texts/EN.json",
              R"({"LocalizedStrings": [{"Key": "Lvl. {0}", "Value": "Level {0}"},
{"Key": "Go!", "Value": "Begin"}]})");
    EXPECT_THAT(ContentCheck::FindRewordedTexts(folder.path), ElementsAre(HasSubstr("EN.json:2: note: ")));
}

TEST(ContentCheckTest, EachLanguageKnowsWhatTheOthersKnow) {
    const TempFolder folder;
    WriteFile(folder.path / "texts/DE.json", R"({"LocalizedStrings": [{"Key": "Go!", "Value": "Los!"}]})");
    WriteFile(folder.path / "texts/EN.json", R"({"LocalizedStrings": [{"Key": "Go!", "Value": "Go!"},
{"Key": "Garden", "Value": "Garden"}]})");
    ContentCheck check(folder.path);
    check.CheckTexts();
    EXPECT_THAT(check.Faults(), ElementsAre(HasSubstr("EN.json:2: \"Garden\" is missing in DE.json")));
}

}  // namespace
}  // namespace vantrel

#include "content/checker/content_check.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/storage/files.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

// Each of these was once met with silence, and cost players their rewards or the game its income.
TEST(ContentCheckTest, SlipsAreToldWithTheirPlace) {
    const struct {
        std::string file, text, fault;
    } cases[] = {
        {"config/FeatureConfigs/PowerUpsConfig.json", "{\"_powerUpUnlockDatas\": [\n {\"BuyPrize\": {}}]}",
         ":2: nobody reads \"BuyPrize\""},
        {"config/ZenBoostConfig.json", "{\n\n\"_levle\": 3}", ":3: nobody reads \"_levle\""},
        {"config/ClientConfig.json", "{\n\"_uniqueID\": 5}",
         "expected a text, not a number in _uniqueID, line 2"},
        {"config/Common/SuondConfig.json", "{}", "nobody reads a file of this name"},
        {"server/features.json", "{\n\"undoo\": {}}", ":2: nobody reads \"undoo\""},
        {"server/features.json",
         "{\"initialInventory\": {\"data\": {\"items\": [\n{\"type\": \"coins\", \"amount\": 3}]}}}",
         ":2: there is nothing called \"coins\" to give"},
        {"server/features.json", "{\"shopProducts\": [{\"items\": [\n{\"tpye\": \"coin\", \"amount\": 3}]}]}",
         ":2: nobody reads \"tpye\""},
        {"server/features.json", "{\"initialInventory\": {\"cycle\": {\n\"dyas\": 3}}}",
         ":2: nobody reads \"dyas\""},
        {"server/features.json", "{\n\"winStreak\": {\"cycle\": {\"days\": 7, \"pauseHours\": 48}}}",
         ":2: \"winStreak\" can't have a pause"},
        {"server/features.json", "{\"powerups\": {\"data\": {\"undo\": {\"unlockLevel\": 3}}}}",
         "there is no \"powerups/data/undo/price\""},
        {"server/features.json", "{\"initialInventory\": {\"cycle\": {\"days\": 0}}}",
         ":1: \"days\" is how long"},
        {"server/features.json", "{\"initialInventory\": {\"cycle\": {\"days\": 7,\n\"startDay\": 9}}}",
         ":2: \"startDay\" is a day from 0 for Monday"},
        {"server/letters.json", R"({"items": [{"type": "powerup", "variant": "undoo", "amount": 3}]})",
         ":1: there is nothing called \"powerup\" with the variant \"undoo\" to give"},
        {"server/letters.json", R"({"items": [{"type": "chest", "amount": 2}]})",
         ":1: each chest needs an entry of its own"},
        {"server/letters.json", "{\"items\": [\n{\"type\": \"coin\",\n \"amount\": -3}]}",
         ":3: \"amount\" can't be less than nothing"},
        {"config/DefaultLevelConfig.json", "{\"_playOnPriceTiers\": [600,\n -900]}",
         ":1: \"_playOnPriceTiers\" can't be less than nothing"},
        {"config/FeatureConfigs/PowerUpsConfig.json",
         "{\"_powerUpUnlockDatas\": [\n {\"BuyPrice\": {\"_coins\": []}}]}", ":2: \"_coins\" is empty"},
        {"config/UserStateConfig.json", "{\"_defaultUserStateData\": {\n\"zenBoostDaat\": {}}}",
         ":2: nobody reads \"zenBoostDaat\""},
        {"config/FTUEConfig.json", "{\"_specialTileTooltipHintPairs\": [\n{\"TooltipText\": \"Tap hree\"}]}",
         ":2: no language has \"Tap hree\""},
        {"texts/EN.json", "{\"LocalizedStrings\": [\n{\"Key\": \"Garden\", \"Valeu\": \"Garden\"}]}",
         ":2: nobody reads \"Valeu\""},
        {"texts/EN.json", "{\"LocalizedTexts\": [{\"Key\": \"Garden\"}]}",
         ":1: nobody reads \"LocalizedTexts\""},
        {"texts/EN.json", R"({"LocalizedStrings": [{"Key": "Garden", "Value": ""}]})", ":1: a text needs"},
        {"texts/EN.json", R"({"LocalizedStrings": [{"Key": "Level {0}", "Value": "Level {0"}]})",
         ":1: \"Level {0\" has incorrect brackets count"},
        {"texts/EN.json", R"({"LocalizedStrings": [{"Key": "Level {0}", "Value": "Level"}]})",
         ":1: \"Level\" needs the same places"},
        {"texts/EN.json", R"({"LocalizedStrings": [{"Key": "A", "Value": "B"}, {"Key": "A", "Value": "C"}]})",
         ":1: \"A\" stands here twice"},
        {"clips/RiseIn.json", R"({"tracks": {"sclae": [[0, 1]]}})", "\"sclae\" is no property"},
        {"clips/RiseIn.json", "{\n\"lenght\": 1}", ":2: nobody reads \"lenght\""},
        {"music/music_win.json", "{\"tracks\": [\n{\"volum\": 1}]}", ":2: nobody reads \"volum\""},
    };
    for (const auto& [file, text, fault] : cases) {
        const TempFolder folder;
        WriteFile(folder.path / file, text);
        ContentCheck check(folder.path);
        check.CheckTexts();
        check.CheckMotionAndSound();
        check.CheckConfigurations();
        check.CheckServer();
        EXPECT_THAT(check.Faults(), Contains(HasSubstr(file + (fault[0] == ':' ? "" : ": ") + fault)));
    }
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

#include <gtest/gtest.h>

#include <future>
#include <map>
#include <set>

#include "apps/game/play_script.h"
#include "apps/game/session.h"
#include "engine/records/json.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "game/events/jigsaw/puzzle_event_records.h"
#include "game/goods/shop/shop_records.h"
#include "game/level/difficulty/difficulty_records.h"
#include "game/level/play/ftue_records.h"
#include "game/pastimes/daily/daily_challenge_records.h"
#include "game/player/user/user_state_data.h"

namespace vantrel {
namespace {

namespace fs = std::filesystem;

constexpr char RecordKey[] = "Vantrel_UserSate";

/// How long each list in the record is, by its place.
void CountLists(const Value& value, const std::string& path, std::map<std::string, size_t>& lengths) {
    if (const auto* list = value.As<Value::List>()) lengths[path] = list->size();
    if (const auto* map = value.As<Value::Map>())
        for (const auto& [key, entry] : *map) CountLists(entry, path + "/" + key, lengths);
}
std::map<std::string, size_t> ListsIn(const fs::path& data) {
    Value record;
    EXPECT_TRUE(FromJson(Preferences(data / "preferences.json").GetText(RecordKey), record)) << data;
    std::map<std::string, size_t> lengths;
    CountLists(record, "", lengths);
    return lengths;
}

/// As if the player had come far, and done something everywhere.
void ComeFar(const fs::path& data) {
    Preferences preferences(data / "preferences.json");
    UserStateData user;
    ASSERT_TRUE(FromJson(preferences.GetText(RecordKey), user));
    user.currentLevel = 60;
    for (int kind = 0; kind < 100; ++kind)
        user.Part<FTUERecord>().ftueData.unlockMechanicsPopup.push_back(kind);
    user.Part<DifficultyRecord>().dynamicDifficultyData.levelScores.assign(20, 1);
    user.Part<ShopRecord>().notFirstTimePurchasePackIds = {"coins_3000"};
    user.Part<PuzzleEventRecord>().puzzleEventData.completedPuzzleNames = {"pond"};
    auto& daily = user.Part<DailyChallengeRecord>().dailyChallengeData;
    daily.dailyChallengeLevelDictionary["some day"].completed = true;
    preferences.SetText(RecordKey, ToJson(user));
    ASSERT_TRUE(preferences.SaveNow());
}

/// A server may leave out any of its settings: the game goes on, and no player loses anything.
TEST(SettingsTest, TheGameGoesOnWithoutAnyOfTheServersSettings) {
    const fs::path folder = fs::absolute("settings_test");
    fs::remove_all(folder);
    fs::create_directories(folder);
    Value all;
    ASSERT_TRUE(FromJson(ReadFile(SourceFolder() / "content/server/features.json").value_or(""), all));
    // Where an update is offered, players hear of that first.
    for (const char* update : {"availableUpdate", "forceUpdate"}) all[update] = Value::Map();
    const std::string toTheLobby = "wait ScrollableLobbyView\nwait 2\nclear\nwait 1\nclear\nwait 1\nclear\n";
    const auto playWithout = [&](const std::string& missing) {
        Value::Map some = *all.As<Value::Map>();
        std::erase_if(some, [&](const auto& entry) { return entry.first == missing; });
        const fs::path data = folder / (missing.empty() ? "all" : missing);
        const GameServer server(ToJson(Value(some)), data / "server");
        const std::string served = "--server " + server.Address();
        PlayScript(data, "tap _continueBtn\nwait 2\nkill 1\n", served);
        ComeFar(data);
        const auto before = ListsIn(data);
        PlayScript(data,
                   toTheLobby +
                       "tap shop\nwait 1\ntap home\nwait 1\nclear\ntap _playButton\nwait 3\nclear\nwait "
                       "1\nclear\nwin\n" +
                       "wait 2\nkill 1\n" + toTheLobby + "kill 1\n",
                   served);
        std::set<std::string> shortened;
        for (const auto& [place, length] : ListsIn(data)) {
            if (const auto found = before.find(place); found != before.end() && length < found->second)
                shortened.insert(place);
        }
        return shortened;
    };
    const std::set<std::string> usual = playWithout("");  // what a new day or cycle begins anew
    constexpr size_t together = 8;
    const auto& names = *all.As<Value::Map>();
    for (size_t first = 0; first < names.size(); first += together) {
        std::map<std::string, std::future<std::set<std::string>>> plays;
        for (size_t i = first; i < std::min(first + together, names.size()); ++i)
            plays[names[i].first] = std::async(std::launch::async, playWithout, names[i].first);
        for (auto& [name, play] : plays) {
            for (const std::string& place : play.get())
                EXPECT_TRUE(usual.contains(place)) << place << " is shorter without " << name;
        }
    }
}

/// Who publishes and the game find out by themselves what the game can read. Were they to differ, players
/// would never get anything new, and nobody would notice.
TEST(SettingsTest, PublishedContentReachesTheGame) {
    const fs::path folder = fs::absolute("publish_test"), data = folder / "data", server = folder / "server";
    fs::remove_all(folder);
    fs::create_directories(folder);
    const std::string publish = "content/publisher/publish_content " + Quoted(server) + " > /dev/null";
    ASSERT_EQ(std::system(publish.c_str()), 0);
    PlayScript(data, "tap _continueBtn\nwait 1\nkill 1\nwait 6\nkill 1\n", "--content " + Quoted(server));
    std::string newest;
    for (const auto& file : fs::directory_iterator(server / "AssetBundles/Android/1000000"))
        newest = ReadFile(file).value_or("");
    EXPECT_EQ(Preferences(data / "preferences.json").GetText("CachedManifestVersion"), newest);
}

}  // namespace
}  // namespace vantrel

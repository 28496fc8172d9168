#include <gtest/gtest.h>

#include <array>
#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <future>
#include <iostream>
#include <map>
#include <random>
#include <semaphore>

#include "apps/game/play_script.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/records/json.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "game/events/streak/streak_records.h"
#include "game/goods/freebies/freebies_records.h"
#include "game/goods/mailbox/mailbox_records.h"
#include "game/pastimes/calendar/weekly_calendar_records.h"
#include "game/pastimes/cookie/fortune_cookie_records.h"
#include "game/pastimes/daily/daily_challenge.h"
#include "game/pastimes/taps/tap_into_it_challenge_records.h"
#include "game/player/user/user_state_data.h"

namespace vantrel {
namespace {

namespace fs = std::filesystem;

/// How often the test of random moments kills, and with which chance; from the command line.
int killCount = 12;
uint64_t killSeed = 1;

struct Fortune {
    int level = 0;
    int64_t coins = 0, clovers = 0;
    size_t pending = 0, plants = 0;
    int64_t powerUps = 0;
    bool operator==(const Fortune&) const = default;
    bool HasAtLeast(const Fortune& other) const {
        return level >= other.level && coins >= other.coins && clovers >= other.clovers &&
               plants >= other.plants && powerUps >= other.powerUps;
    }
};

std::ostream& operator<<(std::ostream& out, const Fortune& f) {
    return out << "level " << f.level << ", " << f.coins << " coins, " << f.clovers << " clovers, "
               << f.pending << " pending, " << f.plants << " plants, " << f.powerUps << " power-ups";
}

Fortune Read(const fs::path& data) {
    Preferences preferences(data / "preferences.json");
    UserStateData user;
    EXPECT_TRUE(FromJson(preferences.GetText("Vantrel_UserSate", ""), user)) << data;
    size_t plants = 0;
    for (const UserScene& scene : user.scenes) plants += scene.achievedItems.size();
    const UserCurrencyData& owned = user.currencyData;
    return {user.currentLevel,
            owned.coins,
            owned.clovers,
            user.pendingGrants.size(),
            plants,
            owned.undoPowerUps + owned.shufflePowerUps + owned.threeOutPowerUps + owned.jokerPowerUps};
}

/// Changes the player's record between two starts of the game.
void Change(const fs::path& data, const std::function<void(UserStateData&)>& change) {
    Preferences preferences(data / "preferences.json");
    UserStateData user;
    ASSERT_TRUE(FromJson(preferences.GetText("Vantrel_UserSate", ""), user)) << data;
    change(user);
    preferences.SetText("Vantrel_UserSate", ToJson(user));
    ASSERT_TRUE(preferences.SaveNow());
}

/// No event ends before midnight.
constexpr char Wednesday[] = "2026-12-23 12:00:00";

/// Plays the game in a process of its own. Only four run at once.
void Play(const fs::path& data, const std::string& script, const std::string& date = Wednesday) {
    static std::counting_semaphore places(4);
    places.acquire();
    PlayScript(data, script, "--date '" + date + "'");
    places.release();
}

/// The game ends without warning in the middle of something, and starts again. Nothing may be lost or come
/// twice.
class KillTest : public testing::Test {
protected:
    KillTest() {
        fs::remove_all(_folder);
        fs::create_directories(_folder);
    }

    /// Runs all at once, each for another frame and with a player of its own.
    template <class F>
    static void ForEach(int first, int end, int step, F run) {
        std::vector<std::future<void>> runs;
        for (int frame = first; frame < end; frame += step)
            runs.push_back(std::async(std::launch::async, run, frame));
        for (auto& each : runs) each.get();
    }

    std::vector<Fortune> KillAfter(const fs::path& start, const std::string& script, int frames, int step) {
        std::vector<std::future<Fortune>> runs;
        for (int frame = 0; frame < frames; frame += step) {
            runs.push_back(std::async(std::launch::async, [=, this] {
                const fs::path data = _folder / std::to_string(frame);
                fs::remove_all(data);
                if (fs::exists(start)) fs::copy(start, data, fs::copy_options::recursive);
                Play(data, script + "\nkill " + std::to_string(frame) + "\nwait 2.5\nkill 1\n");
                return Read(data);
            }));
        }
        std::vector<Fortune> fortunes;
        for (auto& run : runs) fortunes.push_back(run.get());
        return fortunes;
    }

    const fs::path _folder =
        fs::absolute("kill_test") / testing::UnitTest::GetInstance()->current_test_info()->name();
};

TEST_F(KillTest, TheServersFirstGiftsComeOnce) {
    const fs::path undisturbed = _folder / "undisturbed";
    Play(undisturbed, "wait _continueBtn\nkill 1\n");
    const Fortune expected = Read(undisturbed);
    ForEach(0, 100, 10, [&](int frame) {
        const fs::path data = _folder / std::to_string(frame);
        Play(data, "kill " + std::to_string(frame) + "\nwait _continueBtn\nkill 1\n");
        EXPECT_EQ(Read(data), expected) << "killed after " << frame << " frames";
    });
}

TEST_F(KillTest, RewardsArePaidOnce) {
    const fs::path start = _folder / "start";
    Play(start, "tap _continueBtn\nwait 2\nkill 1\n");
    const Fortune poor = Read(start);
    Play(start, "win\ntap _continueButton\nwait 2\nkill 1\n");
    const Fortune before = Read(start);
    ASSERT_EQ(before.level, 2);
    ASSERT_GT(before.coins, poor.coins);

    size_t won = 0;
    for (const Fortune& after : KillAfter(start, "win", 300, 25)) {
        if (after == before) continue;
        ++won;
        EXPECT_EQ(after, (Fortune{3, 2 * before.coins - poor.coins, 2 * before.clovers - poor.clovers, 0, 0,
                                  before.powerUps}));
    }
    EXPECT_GT(won, 0u);
}

/// The reward is paid at once, and not only when the player is told of it.
TEST_F(KillTest, ALevelIsWonWhenItsLastTilesBurst) {
    const fs::path data = _folder / "data";
    Play(data, "tap _continueBtn\nwait 2\nkill 1\n");
    Play(data, "win\nkill 60\n");
    EXPECT_EQ(Read(data).level, 2);
}

TEST_F(KillTest, WhatWasBoughtComesOnce) {
    const fs::path start = _folder / "start";
    Play(start,
         "tap _continueBtn\nwait 2\nwin\ntap _continueButton\nwin\ntap _continueButton\nwait 2\nkill 1\n"
         "wait ScrollableLobbyView\ntap _claimButton\nwait 1\ntap shop\nwait 1\ntap coins_1000\ntap "
         "_buyButton\nwait "
         "_claimButton\nkill 1\n");
    const Fortune before = Read(start);
    Fortune paid = before;
    paid.coins += 1000;
    constexpr int frames = 60, step = 10;
    const std::vector<Fortune> fortunes =
        KillAfter(start, "wait ScrollableLobbyView\ntap _claimButton", frames, step);
    for (size_t i = 0; i < fortunes.size(); ++i) {
        const fs::path data = _folder / std::to_string(i * step);
        // If the reward was not paid, the letter is still there.
        if (fortunes[i] == before) Play(data, "wait ScrollableLobbyView\ntap _claimButton\nwait 1\nkill 1\n");
        // If it was, nothing more comes.
        Play(data, "wait ScrollableLobbyView\nwait 2\ntap shop\nkill 1\n");
        EXPECT_EQ(Read(data), paid) << "killed after " << i * step << " frames";
    }
}

TEST_F(KillTest, WhoHasPaidGetsTheGoods) {
    const fs::path start = _folder / "start";
    Play(start,
         "tap _continueBtn\nwait 2\nwin\ntap _continueButton\nwin\ntap _continueButton\nwait 2\nkill 1\n"
         "wait ScrollableLobbyView\ntap _claimButton\nwait 1\nkill 1\n");
    const Fortune before = Read(start);
    Fortune after = before;
    after.coins += 1000;
    std::atomic<int> paid = 0, unpaid = 0;
    ForEach(10, 26, 1, [&](int frame) {
        const fs::path data = _folder / std::to_string(frame);
        fs::copy(start, data, fs::copy_options::recursive);
        Play(data,
             "wait ScrollableLobbyView\nwait 1\ntap shop\nwait 1\ntap coins_1000\nwait 1\ntap "
             "_buyButton\nkill " +
                 std::to_string(frame));
        const Preferences kept(data / "preferences.json");
        UserStateData user;
        EXPECT_TRUE(FromJson(kept.GetText("Vantrel_UserSate"), user));
        const bool isPending = kept.GetText("PendingPurchases", "[]") != "[]";
        const bool isDelivered = !user.Part<MailboxRecord>().purchaseConfirmationMessages.empty();
        const bool hasPaid = isPending || isDelivered;
        ++(hasPaid ? paid : unpaid);
        const std::string claim = hasPaid ? "tap _claimButton\nwait 1\n" : "";
        // At the next start, nothing more comes.
        Play(data, "wait ScrollableLobbyView\nwait 2\n" + claim +
                       "kill 1\nwait ScrollableLobbyView\nwait 2\ntap shop\nkill 1\n");
        EXPECT_EQ(Read(data), hasPaid ? after : before) << "killed after " << frame << " frames";
        EXPECT_EQ(Preferences(data / "preferences.json").GetText("PendingPurchases", "[]"), "[]")
            << "or nobody could buy it again";
    });
    EXPECT_GT(paid, 0);
    EXPECT_GT(unpaid, 0);
}

TEST_F(KillTest, AChestIsOpenedOnce) {
    const fs::path start = _folder / "start";
    Play(start,
         "tap _continueBtn\nwait 2\nwin\ntap _continueButton\nwin\ntap _continueButton\nwait 2\nkill 1\n"
         "wait ScrollableLobbyView\ntap _claimButton\nwait 1\nkill 1\n");
    Change(start, [](UserStateData& user) {
        user.Part<MailboxRecord>().purchaseConfirmationMessages = {{.type = "purchaseFulfillment"}};
        InboxArgs& args = user.Part<MailboxRecord>().purchaseConfirmationMessages[0].args;
        args.items = {{.amount = 1, .type = "chest", .contents = {{.amount = 50, .type = "coin"}}}};
        args.items.push_back(args.items[0]);
    });
    const Fortune before = Read(start);
    // Chests that are not opened yet wait for the next start.
    const std::string open = "wait ScrollableLobbyView\ntap _claimButton\nwait 2.5\ntap _claimBtn";
    for (const Fortune& after : KillAfter(start, open, 100, 10))
        EXPECT_EQ(after.coins + 50 * static_cast<int64_t>(after.pending), before.coins + 100);
}

const std::string ToTheQuietLobby = "wait ScrollableLobbyView\nwait 2\nclear\nwait 1\nclear\n";
/// The first letter, with something new behind it, and at the next visit the gift of the day.
const std::string TakeTheLetter = "wait ScrollableLobbyView\ntap _claimButton\nwait 3\n";
const std::string TakeTheDaysGift = "kill 1\nwait ScrollableLobbyView\ntap _claimButton\nwait 4\nkill 1\n";
/// Several news may come, one after the other. Those that were shown do not come again.
const std::string CloseTwo = "maybe tap close\nwait 2\nmaybe tap close\nwait 2\n";
const std::string TakeTheGifts = TakeTheLetter + CloseTwo + CloseTwo + CloseTwo + TakeTheDaysGift;
const std::string ToTheStreak =
    TakeTheLetter + "tap showEventBtn\nwait 4\ntap _closeButton\n" + TakeTheDaysGift;
const std::string OpenTheTower = ToTheQuietLobby + "tap streak\nwait closeBtn\n";
/// The tower opens by itself while there is something to climb. A chest that waits is opened before.
const std::string ClimbTheTower = "wait 15\nmaybe tap _claimBtn\nwait 3\n";
const std::string TakeAllFromTheTower = "wait ScrollableLobbyView\n" + ClimbTheTower +
                                        "clear\nwait 1\nmaybe tap streak\n" + ClimbTheTower + "kill 1\n";

TEST_F(KillTest, StreaksHandTheirRewardsOverOnce) {
    const fs::path start = _folder / "start";
    Play(start, "tap _continueBtn\nwait 2\nkill 1\n");
    Change(start, [](UserStateData& user) { user.currentLevel = 15; });
    Play(start, ToTheStreak);
    Change(start, [](UserStateData& user) { user.Part<StreakRecord>().winStreakEvent.wins = 12; });
    const Fortune before = Read(start);

    // The player climbs, and there are coins and a chest.
    constexpr int frames = 240, step = 20;
    KillAfter(start, OpenTheTower, frames, step);
    ForEach(0, frames, step, [&](int frame) {
        const fs::path data = _folder / std::to_string(frame);
        Play(data, TakeAllFromTheTower);
        EXPECT_EQ(Read(data).coins, before.coins + 300) << "killed after " << frame << " frames";
    });
}

TEST_F(KillTest, TheFastestGetTheirPrizeOnce) {
    const fs::path start = _folder / "start";
    Play(start, "tap _continueBtn\nwait 2\nkill 1\n");
    Change(start, [](UserStateData& user) { user.currentLevel = 33; });
    Play(start, TakeTheGifts);
    const Fortune before = Read(start);
    // The player has won a race that has ended meanwhile.
    const fs::path server = start / "server" / "server.json";
    Value players;
    ASSERT_TRUE(FromJson(ReadFile(server).value_or(""), players));
    for (auto& [key, player] : *players.As<Value::Map>()) player["run"] = Value::Map{{"end", 1}, {"time", 1}};
    ASSERT_TRUE(WriteFile(server, ToJson(players)));

    Fortune paid = before;
    paid.coins += 400;
    paid.powerUps += 3;
    constexpr int frames = 100, step = 10;
    const std::string claim = "wait ScrollableLobbyView\nwait 2\ntap _claimButton";
    const std::vector<Fortune> fortunes = KillAfter(start, claim, frames, step);
    for (size_t i = 0; i < fortunes.size(); ++i) {
        const fs::path data = _folder / std::to_string(i * step);
        if (fortunes[i] == before) Play(data, claim + "\nkill 1\n");
        // The power-ups lie in a chest, which waits until it is opened.
        Play(data,
             "wait ScrollableLobbyView\nwait 3\nmaybe tap _claimBtn\nwait 2\nkill 1\nwait "
             "ScrollableLobbyView\nwait 2\nkill 1\n");
        EXPECT_EQ(Read(data), paid) << "killed after " << i * step << " frames";
    }
}

/// Something that pays.
struct Story {
    /// A script, and what is changed behind it as if the player had come so far.
    struct Step {
        std::string script;
        std::function<void(UserStateData&)> change = {};
    };

    const char* name;
    std::vector<Step> before;
    std::string act;     ///< in which the game is killed
    double seconds;      ///< that it takes
    std::string settle;  ///< whatever had happened: now all is in the player's hands
    std::string date = Wednesday;
    int64_t coins = 0;  ///< that it brings, where that is told
};

const std::string TheFirstLevel = "tap _continueBtn\nwait 2\nkill 1\n";
const std::string ToTheLobby =
    "tap _continueBtn\nwait 2\nwin\ntap _continueButton\nwin\ntap _continueButton\nwait 2\nkill 1\n"
    "wait ScrollableLobbyView\ntap _claimButton\nwait 1\nkill 1\n";
const std::string ToTheShop =
    "wait ScrollableLobbyView\nwait 1\ntap shop\nwait 1\ntap coins_1000\nwait 1\ntap _buyButton\n";
const std::string ToTheTaps = ToTheQuietLobby + "tap taps\nmaybe tap _playButton\n";

constexpr char Sunday[] = "2026-12-27 12:00:00";

/// Leaves nothing else that could be shown on that Sunday.
void ComeToThePastimes(UserStateData& user) {
    using namespace std::chrono;
    const auto ms = [](sys_days day) { return day.time_since_epoch() / milliseconds(1); };
    constexpr sys_days today = 2026y / December / 27;
    user.currentLevel = 13;
    user.currencyData.clovers = 0;  // or the lobby would show the way to the garden first
    user.Part<WeeklyCalendarRecord>().weeklyCalendarData.retentionLossTime = ms(today + days(2));
    user.Part<FreebiesRecord>().freebiesData.claimTime = ms(today) + milliseconds(11h).count();
    user.Part<FortuneCookieRecord>().fortuneCookieData.firstTimeInfoSeen = true;
    for (int day = 21; day < 27; ++day) {
        user.Part<DailyChallengeRecord>()
            .dailyChallengeData
            .dailyChallengeLevelDictionary[DailyChallenge::GetLevelNameForDate(2026y / December / day)]
            .completed = true;
    }
}

const std::vector<Story> Stories{
    {.name = "a new player",
     .act = "wait _continueBtn\nwait 1",
     .seconds = 6,
     .settle = "wait _continueBtn\nwait 1\nkill 1\n"},
    {.name = "a level",
     .before = {{TheFirstLevel}},
     .act = "win\ntap _continueButton\nwait 1",
     .seconds = 12,
     .settle = "wait 3\nkill 1\n"},
    {.name = "a purchase",
     .before = {{ToTheLobby}},
     .act = ToTheShop + "tap _claimButton\nwait 1",
     .seconds = 8,
     .settle = "wait ScrollableLobbyView\nwait 2\nmaybe tap _claimButton\nwait 1\nkill 1\n"},
    {.name = "a letter",
     .before = {{ToTheLobby + ToTheShop + "wait _claimButton\nkill 1\n"}},
     .act = "wait ScrollableLobbyView\ntap _claimButton\nwait 1",
     .seconds = 5,
     .settle = "wait ScrollableLobbyView\nwait 2\nmaybe tap _claimButton\nwait 1\nkill 1\n"},
    {.name = "a streak",
     .before = {{TheFirstLevel, [](UserStateData& user) { user.currentLevel = 15; }},
                {ToTheStreak,
                 [](UserStateData& user) { user.Part<StreakRecord>().winStreakEvent.wins = 12; }}},
     .act = OpenTheTower + "wait 5\nmaybe tap _claimBtn\nwait 3\nmaybe tap _claimBtn\nwait 1",
     .seconds = 18,
     .settle = TakeAllFromTheTower},
    {.name = "a full week of daily challenges",
     .before = {{ToTheLobby, ComeToThePastimes}},
     .act = ToTheQuietLobby +
            "tap daily\ntap _playButton\nwin\ntap _claimButton\nwait ScrollableLobbyView\nwait 4\n" +
            "tap _claimButton\nwait 1",
     .seconds = 40,
     .settle = "wait ScrollableLobbyView\nwait 4\nmaybe tap _claimButton\nwait 1\n" + ToTheQuietLobby +
               "tap daily\nwait 6\nkill 1\n",
     .date = Sunday,
     .coins = 200 + 250 + 100},  // of the day, of the week, and of seven days in a month
    {.name = "a fortune cookie",
     .before = {{ToTheLobby, ComeToThePastimes}},
     .act = ToTheQuietLobby + "tap cookie\ntap _playButton\ntap cookie1\nwait 4\ntap _claimButton\n" +
            "tap _claimYesButton\nwait 1",
     .seconds = 20,
     .settle = "wait ScrollableLobbyView\nwait 1\nkill 1\n",
     .date = Sunday},
    {.name = "going on after a loss",
     .before = {{ToTheLobby, ComeToThePastimes}},
     .act = ToTheQuietLobby + "tap _playButton\nlose\ntap _playOnButton\nwait 3\nlose",
     .seconds = 20,
     .settle = "wait ScrollableLobbyView\nwait 1\nkill 1\n",
     .date = Sunday},
    {.name = "coins among the crown taps",
     .before = {{TheFirstLevel,
                 [](UserStateData& user) {
                     user.currentLevel = 36;
                     user.currencyData.crowns = 500;
                     user.scenes = {{.sceneId = 3}};  // whose tiles the script's player can clear
                 }},
                // Or each start would have other news, and deal another board.
                {ToTheQuietLobby + "kill 1\n"}},
     .act = "pace 6\n" + ToTheTaps + "win",  // whoever thinks about the next tile may end the game meanwhile
     .seconds = 60,
     .settle = ToTheTaps + "win\nwait 3\nkill 1\n",  // the last three bring their coin when they burst
     .date = Sunday}};

/// Whether the game has ended between the last tile of a board of crown taps and its count. The next start
/// counts it and deals the next board, whose rewards are not known here.
bool IsBetweenBoards(const fs::path& data) {
    UserStateData user;  // a new player has none yet
    FromJson(Preferences(data / "preferences.json").GetText("Vantrel_UserSate", ""), user);
    const auto& left = user.Part<TapIntoItChallengeRecord>().tapIntoItChallengeLevelState;
    return left.isIncompleted && left.boardTiles.empty();
}

/// Kills the game at random moments, also in the middle of a save. `kill_test 10000 7` does so 10000 times,
/// with the seed 7. After a failure, the message names the folder with that game's data.
using RandomKillTest = KillTest;

TEST_F(RandomKillTest, WhateverWasWonIsThereOnce) {
    Random chance(killSeed);
    std::map<const Story*, std::array<Fortune, 2>> expected;  // as if nothing had begun, and undisturbed
    std::map<std::string, int> kills;
    bool mayDiffer = false;  // whether the last play may rightly have another end
    const auto startOf = [&](const Story& story) { return _folder / story.name; };
    const auto play = [&](const Story& story, const std::string& folder, const std::string& script) {
        const fs::path data = _folder / folder;
        if (fs::exists(startOf(story))) fs::copy(startOf(story), data, fs::copy_options::recursive);
        if (!script.empty()) Play(data, script + "\nkill 1\n", story.date);
        mayDiffer = IsBetweenBoards(data);
        Play(data, story.settle, story.date);
        return Read(data);
    };
    for (int kill = 0; kill < killCount; ++kill) {
        const Story& story = Stories[static_cast<size_t>(chance.Range(0, static_cast<int>(Stories.size())))];
        if (!expected.contains(&story)) {
            for (const Story::Step& step : story.before) {
                Play(startOf(story), step.script, story.date);
                if (step.change) Change(startOf(story), step.change);
            }
            expected[&story] = {play(story, story.name + std::string(", not begun"), ""),
                                play(story, story.name + std::string(", undisturbed"), story.act)};
            if (story.coins > 0) {
                EXPECT_EQ(expected[&story][1].coins - expected[&story][0].coins, story.coins) << story.name;
            }
        }
        const double frames = chance.Range(1.0f, static_cast<float>(story.seconds * 60));
        const std::string folder = "kill " + std::to_string(kill);
        const Fortune fortune = play(story, folder, "doom " + std::to_string(frames) + "\n" + story.act);
        ++kills[story.name];
        const auto& [notBegun, undisturbed] = expected[&story];
        const bool isRight = mayDiffer ? fortune.HasAtLeast(Read(startOf(story)))
                                       : fortune == notBegun || fortune == undisturbed;
        if (isRight) {
            fs::remove_all(_folder / folder);
            fs::remove(_folder / (folder + ".drive"));
        } else {
            ADD_FAILURE() << story.name << ", killed after " << frames << " frames: " << fortune
                          << "\ninstead of " << notBegun << "\nor         " << undisturbed << "\nsee "
                          << _folder / folder;
        }
    }
    for (const auto& [name, count] : kills) std::cout << count << " kills: " << name << std::endl;
}

/// Equal seeds give equal pictures, down to the last spark. What the network and other threads do must not
/// make a difference.
using SameSeedTest = KillTest;

TEST_F(SameSeedTest, EqualRunsLookEqual) {
    const auto pictureOf = [&](int run) { return _folder / (std::to_string(run) + ".png"); };
    constexpr int runs = 8;
    ForEach(0, runs, 1, [&](int run) {
        Play(_folder / std::to_string(run), "tap _continueBtn\nwait _matchController\nwait 2\nshot " +
                                                pictureOf(run).string() + "\nkill 1\n");
    });
    const auto first = ReadFile(pictureOf(0));
    ASSERT_TRUE(first);
    for (int run = 1; run < runs; ++run) EXPECT_TRUE(ReadFile(pictureOf(run)) == first) << pictureOf(run);
}

}  // namespace
}  // namespace vantrel

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    setenv("TZ", "UTC0", 1);  // in which the days above are meant
    vantrel::SetConsole(vantrel::ConsoleLog::Nothing);
    if (argc > 1) {
        vantrel::killCount = std::atoi(argv[1]);
        vantrel::killSeed = argc > 2 ? std::strtoull(argv[2], nullptr, 10) : std::random_device()();
        std::cout << vantrel::killCount << " kills with the chance " << vantrel::killSeed << std::endl;
        testing::GTEST_FLAG(filter) = "RandomKillTest.*";
    }
    return RUN_ALL_TESTS();
}

// Puts values that nobody would think of into a player's folder and into what a server answers, one after the
// other, and lets the game play with each. Nothing may end it or hold it up, reach out of the player's
// folder, or pay twice. In build/release:
//
//     apps/game/any_value_test             a small share of them, as ./test does
//     apps/game/any_value_test all         all of them, within some minutes
//     apps/game/any_value_test adSettings  those whose names have this in them, each by itself

#include <gtest/gtest.h>

#include <chrono>
#include <future>
#include <iostream>
#include <mutex>
#include <semaphore>
#include <set>
#include <thread>

#include "apps/game/changed_server.h"
#include "engine/base/log.h"

namespace vantrel {
namespace {

namespace fs = std::filesystem;

std::string wanted;  ///< from the command line

/// Makes a value when it is tried, since all the long ones together would fill the memory.
using Maker = std::function<Value()>;

/// One value in another way than it should be.
struct Slip {
    std::string place;   ///< "Vantrel_UserSate.currencyData.coins"
    std::string branch;  ///< what else is wrong at the same time doesn't hide it, if that is in another one
    Maker value;

    std::string Name() const { return place + " = " + ToJson(value()).substr(0, 60); }
};
using Slips = std::vector<Slip>;

/// The values that can stand in the place of one of their kind.
std::vector<Maker> NastyOnes(const Value& usual) {
    const auto just = [](const Value& value) { return [value] { return value; }; };
    const auto letters = [](size_t count) { return [count] { return std::string(count, 'W'); }; };
    if (usual.As<bool>()) return {just(!usual.IsTrue())};
    if (usual.As<int64_t>() || usual.As<double>())
        return {just(-1), just(0), just(1'000'000'000), just(std::numeric_limits<int64_t>::max()),
                just(std::numeric_limits<int64_t>::min())};
    if (usual.As<std::string>())
        return {just(""), just("wateringCan"), just("/../../outside\n[Service]\nExecStart=touch outside"),
                letters(9'000), letters(1'000'000)};
    const auto* list = usual.As<Value::List>();
    if (!list || list->empty()) return {};
    const auto entries = [&](size_t count) {
        return [count, entry = list->front()] { return Value::List(count, entry); };
    };
    return {entries(0), entries(999), entries(100'000)};
}

/// Finds what can be changed. Entries of a list are all read in the same way, so each of their fields counts
/// once.
void Collect(const Value& value, const std::string& place, const std::string& form, const std::string& branch,
             std::set<std::string>& known, Slips& slips) {
    if (known.insert(form).second) {
        for (Maker& nasty : NastyOnes(value)) slips.push_back({place, branch, std::move(nasty)});
    }
    const auto dot = [](const std::string& path) { return path.empty() ? "" : path + "."; };
    const auto* list = value.As<Value::List>();
    for (size_t i = 0; list && i < list->size(); ++i)
        Collect((*list)[i], dot(place) + std::to_string(i), dot(form) + "*", branch, known, slips);
    const auto* map = value.As<Value::Map>();
    for (size_t i = 0; map && i < map->size(); ++i) {
        const auto& [name, inner] = (*map)[i];
        const bool isBranch = std::ranges::count(place, '.') < 1 && inner.As<Value::Map>();
        Collect(inner, dot(place) + name, dot(form) + name, isBranch ? dot(place) + name : branch, known,
                slips);
    }
}

/// Those that are tried together: one of each branch, and alone what concerns all of them.
std::vector<Slips> Rounds(const Slips& slips) {
    std::vector<Slips> together, alone;
    std::map<std::string, size_t> next;
    for (const Slip& slip : slips) {
        const bool isChosen = !wanted.empty() && wanted != "all";
        if (isChosen && slip.Name().find(wanted) == std::string::npos) continue;
        if (isChosen || slip.branch.empty()) {
            alone.push_back({slip});
            continue;
        }
        const size_t round = next[slip.branch]++;
        if (round == together.size()) together.emplace_back();
        together[round].push_back(slip);
    }
    if (wanted.empty()) {
        constexpr size_t few = 6;
        std::vector<Slips> share;
        for (size_t i = 0; i < few; ++i) share.push_back(together[i * together.size() / few]);
        return share;
    }
    together.insert(together.end(), alone.begin(), alone.end());
    return together;
}

/// Opens what there is to open, and plays two levels.
std::string LookAround() {
    std::string script;
    const auto tap = [&](const char* button, double seconds) {
        script += "maybe tap " + std::string(button) + "\nwait " + std::to_string(seconds) + "\n";
    };
    const auto play = [&] {
        tap("_playButton", 4);
        script += "maybe win\nwait 4\n";
        tap("_continueButton", 0);
        tap("_claimButton", 3);
        script += "clear\n";
    };
    tap("_claimButton", 1);
    tap("_claimButton", 1);
    tap("_continueBtn", 1);
    script += "clear\n";
    for (const char* button :
         {"streak", "dragon", "collector", "symbols", "puzzle", "daily", "run", "cookie", "fortune", "taps",
          "boards", "freebies", "sales", "profile", "shop", "ranks", "scenes", "home", "_upgradeButton"}) {
        tap(button, 2);
        script += "clear\n";
    }
    script += "back\nwait 2\nclear\n";
    play();
    tap("zen", 0);
    play();
    script += "kill 1\nwait 5\nclear\n";
    tap("taps", 0);
    tap("_playButton", 4);  // a board that was left
    return "wait 6\n" + script + "kill 1\n";
}

/// Takes a new player to a level at which everything is open, into the middle of all events, and away while
/// some gifts are on their way.
const std::string BecomeRich = R"(
    tap _loginButton
    tap _continueBtn
    wait _matchController
    tester skip_tutorial
    tester set_level 60
    tester add_coins 5000
    kill 1
    tap _loginButton
    wait ScrollableLobbyView
    wait 3
    clear
    tap collector
    wait 1
    clear
    tap puzzle
    wait 1
    clear
    tester add_ws
    tester add_yy 9
    tester add_pp 2
    tester add_water 4
    tap _playButton
    wait 4
    win
    wait 4
    tap _continueButton
    wait 3
    clear
    tap streak
    wait 6
    maybe tap go
    wait 6
    clear
    tap dragon
    wait 6
    maybe tap go
    wait 6
    clear
    tester add_collector 9
    tap daily
    tap _playButton
    wait 6
    tester skip_board
    wait 4
    lose
    tap _homeButton
    wait ScrollableLobbyView
    wait 3
    clear
    tap run
    tap _playButton
    lose
    tap _homeButton
    wait ScrollableLobbyView
    wait 3
    clear
    tester give [{"type":"crown","amount":12}]
    wait 2
    tester tiic_enable true
    tap taps
    tap _playButton
    tap Tile_1
    wait 0.5
    back
    tap _giveUpButton
    wait ScrollableLobbyView
    wait 2
    clear
    tap shop
    wait 1
    tap coins_1000
    tap _buyButton
    wait 1
    tester give [{"type":"chest","amount":1,"contents":[{"type":"coin","amount":50}]}]
    kill 1
)";

std::string NamesOf(const Slips& slips) {
    std::string names;
    for (const Slip& slip : slips) names += "\n    " + slip.Name();
    return names;
}

class AnyValueTest : public testing::Test {
protected:
    using Try = std::function<std::string(const Slips& round, const fs::path& folder)>;

    AnyValueTest() {
        fs::remove_all(_folder);
        fs::create_directories(_folder);
    }

    /// Whether the script comes to its end.
    static bool Plays(const fs::path& data, const std::string& script, const std::string& options) {
        const std::string name = data;
        WriteFile(name + ".drive", script);
        const std::string command =
            "timeout 200 apps/game/game --data " + name + " --drive " + name + ".drive --seed 3 --served " +
            Quoted(SourceFolder() / "apps/game/served.json") + " " + options + " >" + name + ".log 2>&1";
        return std::system(command.c_str()) == 0;
    }

    /// Tries all rounds, several at once, each in a folder with nothing but the player's in it. `tryOut`
    /// gives what went wrong. Of a round that fails, each slip is tried again by itself.
    void TryAll(const Slips& slips, const Try& tryOut) {
        const std::vector<Slips> rounds = Rounds(slips);
        std::cout << slips.size() << " values, " << rounds.size() << " rounds" << std::endl;
        std::counting_semaphore places(
            wanted.empty() ? 1 : std::max(1u, std::thread::hardware_concurrency() / 2));
        std::vector<std::future<void>> tries;
        for (const Slips& round : rounds) {
            tries.push_back(std::async(std::launch::async, [&] {
                places.acquire();
                const std::string together = TryRound(round, tryOut);
                bool isFound = together.empty();
                for (size_t i = 0; i < round.size() && !together.empty(); ++i) {
                    const std::string alone = round.size() > 1 ? TryRound({round[i]}, tryOut) : together;
                    isFound |= !alone.empty();
                    EXPECT_EQ(alone, "") << round[i].Name();
                }
                EXPECT_TRUE(isFound) << together << ", but only with all of these:" << NamesOf(round);
                places.release();
            }));
        }
        for (auto& each : tries) each.get();
    }

    const fs::path _folder =
        fs::path("any_value_test") / testing::UnitTest::GetInstance()->current_test_info()->name();

private:
    std::string TryRound(const Slips& round, const Try& tryOut) {
        using namespace std::chrono;
        const fs::path folder = _folder / std::to_string(++_tries);
        fs::create_directories(folder);
        const auto begin = steady_clock::now();
        std::string fault = tryOut(round, folder);
        const auto seconds = duration_cast<std::chrono::seconds>(steady_clock::now() - begin).count();
        if (seconds > 40) std::cout << "this took " << seconds << " seconds:" << NamesOf(round) << std::endl;
        for (const auto& entry : fs::directory_iterator(folder)) {
            if (!entry.path().filename().string().starts_with("player"))
                fault += " it has left the player's folder: " + entry.path().string();
        }
        if (fault.empty()) fs::remove_all(folder);
        return fault.empty() ? fault : fault + ", see " + folder.string();
    }

    std::atomic<int> _tries = 0;
};

/// The preferences, with the records in them laid open.
Value OpenFolder(const fs::path& data) {
    Value all = FromText(ReadFile(data / "preferences.json").value_or(""));
    for (auto& [name, value] : *all.As<Value::Map>()) {
        Value record;
        const std::string text(value.Text());
        if ((text.starts_with('{') || text.starts_with('[')) && FromJson(text, record)) value = record;
    }
    return all;
}

void CloseFolder(const fs::path& data, Value all) {
    for (auto& [name, value] : *all.As<Value::Map>()) {
        if (value.As<Value::Map>() || value.As<Value::List>()) value = ToJson(value);
    }
    WriteFile(data / "preferences.json", ToJson(all));
}

TEST_F(AnyValueTest, MayStandInASavedGameFromSomebodyElse) {
    const std::string date = "--date '2026-12-25 10:00:00'";
    const fs::path start = _folder / "start";
    ASSERT_TRUE(Plays(start, BecomeRich, date + " --environment qa")) << start;
    const Value usual = OpenFolder(start);
    Slips slips;
    std::set<std::string> known;
    for (const auto& [name, value] : *usual.As<Value::Map>()) {
        if (name != "Vantrel_UserSate_previous") Collect(value, name, name, "", known, slips);
    }
    TryAll(slips, [&](const Slips& round, const fs::path& folder) -> std::string {
        fs::copy(start, folder / "player", fs::copy_options::recursive);
        Value changed = usual;
        for (const Slip& slip : round) At(changed, slip.place) = slip.value();
        CloseFolder(folder / "player", std::move(changed));
        return Plays(folder / "player", LookAround(), date) ? "" : "the game didn't come to its end";
    });
}

TEST_F(AnyValueTest, MayComeFromAServer) {
    const fs::path start = _folder / "start";
    Value answers;
    std::mutex lock;
    {
        const ChangedServer server(start / "server", [&](const std::string& path, int, const Value& answer) {
            const std::lock_guard guard(lock);
            answers[path] = answer;
        });
        const std::string options = "--server " + server.Address();
        ASSERT_TRUE(Plays(start, BecomeRich, options + " --environment qa")) << start;
        fs::copy(start, _folder / "first", fs::copy_options::recursive);
        ASSERT_TRUE(Plays(_folder / "first", LookAround(), options));
    }
    Slips slips;
    std::set<std::string> known;
    for (const auto& [path, answer] : *answers.As<Value::Map>())
        Collect(answer, path, path, path, known, slips);
    const std::string comeHome = "wait 6\nmaybe tap _claimButton\nmaybe tap _claimButton\nclear\nkill 1\n";
    TryAll(slips, [&](const Slips& round, const fs::path& folder) -> std::string {
        const fs::path data = folder / "player";
        fs::copy(start, data, fs::copy_options::recursive);
        const ChangedServer server(data / "server", [&](const std::string& path, int, Value& answer) {
            for (const Slip& slip : round) {
                if (slip.place == path) answer = slip.value();
                if (slip.place.starts_with(path + "."))
                    At(answer, slip.place.substr(path.size() + 1)) = slip.value();
            }
        });
        const std::string options = "--server " + server.Address();
        if (!Plays(data, LookAround() + comeHome + comeHome, options))
            return "the game didn't come to its end";
        const int64_t coins = CoinsIn(data);
        if (!Plays(data, comeHome, options)) return "the game didn't come back";
        return CoinsIn(data) == coins ? "" : "it pays again";
    });
}

}  // namespace
}  // namespace vantrel

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    vantrel::SetConsole(vantrel::ConsoleLog::Nothing);
    if (argc > 1) vantrel::wanted = argv[1];
    return RUN_ALL_TESTS();
}

/*
 * Tries out the game's own server from the outside: a test starts one in its own process and talks
 * to it over loopback, mostly by HTTP, but also by WebSocket, UDP and bare TCP connections. A
 * typical test signs in first, takes the token out of the MessagePack answer and shows it as
 * "Bearer" with the requests that follow, so sign-in has to come before the rest. What has to
 * outlast a server lies in a temporary folder as server.json, and a restart is played by
 * destroying one server and constructing the next on the same folder. Lateness is measured on a
 * stepped clock rather than in real time.
 */
#include "standin/game_server.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/time.h>
#include <unistd.h>

#include <algorithm>
#include <ctime>
#include <thread>

#include "engine/net/http_client.h"
#include "engine/net/web_socket.h"
#include "engine/records/json.h"
#include "engine/records/message_pack.h"
#include "engine/storage/files.h"
#include "framework/content/bundle_manifest.h"
#include "framework/net/http_service.h"
#include "standin/late_answer.h"
#include "standin/schedule.h"
#include "test_support/full_disk.h"
#include "test_support/log_recorder.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

// Makes the asynchronous client look synchronous: it drives a client of its own until nothing is
// under way. The callback writes into a local by reference, which holds because the loop doesn't
// end before the client is idle. `timeoutMs` replaces whatever timeout the request brought along.
HttpReply Ask(HttpRequest request, int timeoutMs = 2000) {
    HttpClient client;
    HttpReply reply;
    request.timeoutMs = timeoutMs;
    client.Send(std::move(request), [&](const HttpReply& got) { reply = got; });
    while (client.IsBusy()) {
        client.Wait(10);
        client.Poll();
    }
    return reply;
}

// The answer carries "key", "token" and "userId", which the tests pick out as needed. An answer
// that can't be decoded is noted as a failure, but the test goes on with what there is.
Value SignIn(const GameServer& server, const std::string& type, const std::string& identifier) {
    Value request;
    request["type"] = type;
    request["identifier"] = identifier;
    Value answer;
    const HttpReply reply = Ask({.method = "POST",
                                 .url = server.Address() + "/signin",
                                 .headers = {},
                                 .body = ToMessagePack(request)});
    EXPECT_TRUE(FromMessagePack(reply.body, answer));
    return answer;
}

// A device is signed in once to learn its key, then twice by that key. The second sign-in by key
// makes the token of the first worthless.
TEST(GameServerTest, OnlyThePlayersOfTheirLastSignInAreAnswered) {
    const GameServer server(R"({"one":{"data":1}})", {});
    const std::string key(SignIn(server, "afid", "device")["key"].Text());
    // The order matters: declarators are initialised from left to right, so `old` is fetched
    // before `token` and is the one that gets replaced.
    const std::string old(SignIn(server, "key", key)["token"].Text()),
        token(SignIn(server, "key", key)["token"].Text());
    const auto status = [&](const std::string& path, const std::string& authorization) {
        return Ask({.url = server.Address() + path,
                    .headers = {{"Authorization", authorization}},
                    .body = {}})
            .status;
    };
    for (const char* path :
         {"/features", "/features/one", "/config/schema", "/config/catalogs/shop-products"}) {
        EXPECT_EQ(status(path, "Bearer " + token), 200) << path;
        // The four wrong ones are no header value, the scheme without a token, a replaced token,
        // and the valid token without its scheme.
        for (const std::string& wrong : {std::string(), std::string("Bearer "), "Bearer " + old, token}) {
            EXPECT_EQ(status(path, wrong), 401) << path;
        }
    }
    // With a valid token a feature that isn't there gives 404, so 401 stays reserved for the
    // sign-in.
    EXPECT_EQ(status("/features/two", "Bearer " + token), 404);
}

// Follows one present through its life: unknown, activated, read in two languages, claimed, and
// activated again in vain.
TEST(GameServerTest, ALinkBringsItsPresentOnce) {
    const TempFolder data;
    const GameServer server("{}", data.path, R"({"engagementKeys": {
        "spring": {"title": "Spring", "DE": {"title": "Frühling"}}, "a/b +%": {"title": "Odd"}}})");
    const std::string token(SignIn(server, "key", "")["token"].Text());
    const auto post = [&](const std::string& path) {
        return Ask({.method = "POST",
                    .url = server.Address() + path,
                    .headers = {{"Authorization", "Bearer " + token}},
                    .body = ToMessagePack(Value(Value::Map()))})
            .status;
    };
    // Puts a space behind each title, so that one comparison checks the number, the order and the
    // language of the letters. "Spring " means exactly one letter, "" an empty inbox.
    const auto letters = [&](const std::string& language) {
        Value inbox;
        const auto answer =
            Ask({.method = "GET",
                 .url = server.Address() + "/mailbox/inbox",
                 .headers = {{"Authorization", "Bearer " + token}, {"Accept-Language", language}},
                 .body = ""});
        EXPECT_TRUE(FromMessagePack(answer.body, inbox));
        std::string titles;
        for (const Value& letter : *inbox["messages"].As<Value::List>())
            titles += std::string(letter.Find("title")->Text()) + ' ';
        return titles;
    };
    EXPECT_EQ(post("/engagement-keys/autumn/activate"), 404);
    EXPECT_EQ(post("/mailbox/freebie-spring/claim"), 404) << "it is not there yet";
    EXPECT_EQ(letters("EN"), "");
    EXPECT_EQ(post("/engagement-keys/spring/activate"), 200);
    // Following the link twice succeeds twice, but must leave a single letter.
    EXPECT_EQ(post("/engagement-keys/spring/activate"), 200);
    EXPECT_EQ(letters("EN"), "Spring ");
    EXPECT_EQ(letters("DE"), "Frühling ");
    EXPECT_EQ(post("/mailbox/freebie-spring/claim"), 200);
    // After the claim the link still gets 200, yet the letter must not come back, or the present
    // could be had again and again.
    EXPECT_EQ(post("/engagement-keys/spring/activate"), 200);
    EXPECT_EQ(letters("EN"), "");
    EXPECT_EQ(post("/mailbox/freebie-spring/claim"), 200) << "the first answer may have got lost";

    // The name has a slash, a space, a plus and a percent sign. Unescaped, the slash would split
    // the path into one part more, and the others could be read differently on the way. The claim
    // uses the same escaped form behind "freebie-".
    const std::string odd = Escape("a/b +%");
    EXPECT_EQ(post("/engagement-keys/" + odd + "/activate"), 200);
    EXPECT_EQ(letters("EN"), "Odd ");
    EXPECT_EQ(post("/mailbox/freebie-" + odd + "/claim"), 200);
    EXPECT_EQ(letters("EN"), "");
}

// A letter with "afterLevel" stays out of the inbox until the player has reported that level,
// while one without it is there from the start.
TEST(GameServerTest, ALetterMayWaitForAWonLevel) {
    const GameServer server("{}", {}, R"({"messages": [{"id": "first", "afterLevel": 1}, {"id": "any"}]})");
    const std::vector<std::pair<std::string, std::string>> signature{
        {"Authorization", "Bearer " + std::string(SignIn(server, "key", "")["token"].Text())}};
    const auto letters = [&] {
        Value inbox;
        EXPECT_TRUE(FromMessagePack(
            Ask({.url = server.Address() + "/mailbox/inbox", .headers = signature, .body = {}}).body, inbox));
        std::string ids;
        for (Value& letter : *inbox["messages"].As<Value::List>())
            ids += std::string(letter["id"].Text()) + ' ';
        return ids;
    };
    EXPECT_EQ(letters(), "any ");
    // Wins are reported as a list under "data", each with its level and timestamp. Here it is
    // level 1, just what the letter "first" waits for.
    const Value won = Value::Map{{"data", Value::List{Value::Map{{"level", 1}, {"timestamp", 1.0}}}}};
    Ask({.method = "POST",
         .url = server.Address() + "/leaderboard/levels-completed-times",
         .headers = signature,
         .body = ToMessagePack(won)});
    // The letter set free comes first, as it does in the content, and not behind the one already
    // seen.
    EXPECT_EQ(letters(), "first any ");
}

// The file is written by hand: purchase-7 is also marked under "letters" and purchase-9 is null,
// so only purchase-8 may turn up in the inbox.
TEST(GameServerTest, StillBringsWhatWasBoughtFromAnOlderOne) {
    const TempFolder data;
    WriteFile(data.path / "server.json",
              R"({"k": {"userId": "1", "letters": {"purchase-7": true}, "purchases": {
        "purchase-7": {"id": "purchase-7"}, "purchase-8": {"id": "purchase-8"}, "purchase-9": null}}})");
    // Each round is a new start on the same folder. The first finds purchase-8 and claims it; the
    // second must find nothing, which shows that the claim was written down and read again.
    for (const char* waiting : {"purchase-8", ""}) {
        const GameServer server("{}", data.path);
        const std::vector<std::pair<std::string, std::string>> signature{
            {"Authorization", "Bearer " + std::string(SignIn(server, "key", "k")["token"].Text())}};
        Value inbox;
        EXPECT_TRUE(FromMessagePack(
            Ask({.url = server.Address() + "/mailbox/inbox", .headers = signature, .body = {}}).body, inbox));
        std::string ids;
        for (Value& letter : *inbox["messages"].As<Value::List>()) ids += letter["id"].Text();
        EXPECT_EQ(ids, waiting);
        Ask({.method = "POST",
             .url = server.Address() + "/mailbox/purchase-8/claim",
             .headers = signature,
             .body = ToMessagePack(Value(Value::Map()))});
    }
}

// With a folder of published files, the path behind /content/ is looked up in it as it stands. The
// secret lies beside that folder, so one step upwards would reach it.
TEST(GameServerTest, HandsOutWhatWasPublishedInstead) {
    const TempFolder folder;
    WriteFile(folder.path / "published/AssetBundles/Android/1.0.0/levels~2", "newer levels");
    WriteFile(folder.path / "secret", "a secret");
    const GameServer server("{}", {}, "{}", {"", {}, folder.path / "published"});
    const auto ask = [&](const std::string& path) {
        return Ask(
            {.method = "GET", .url = server.Address() + "/content/" + path, .headers = {}, .body = ""});
    };
    EXPECT_EQ(ask("AssetBundles/Android/1.0.0/levels~2").body, "newer levels");
    EXPECT_EQ(ask("AssetBundles/Android/1.0.0/levels~1").status, 404);
    // Only the body is compared, because the status depends on whether the dots get to the server
    // at all.
    EXPECT_EQ(ask("%2e%2e/secret").body,
              "");  // some versions of curl take out the dots: then it is no content
    // Joining a folder and an absolute path with std::filesystem drops the folder, so a plain join
    // would hand out the secret.
    EXPECT_EQ(ask("/" + (folder.path / "secret").string()).status, 404);  // an absolute path
}

// Here the content comes from the packer: the published folder is left empty, and the manifest,
// the bundles and the videos are given one by one.
TEST(GameServerTest, HandsOutTheContentAndNothingElse) {
    const TempFolder folder;
    WriteFile(folder.path / "bundles/levels~1", "the levels");
    WriteFile(folder.path / "secret", "a secret");
    BundleManifest manifest;
    // The hash comes back twice below: as "ManifestHash" in the JSON, and as "~7" in the name
    // under which the manifest itself is asked for.
    manifest.Model().set_hash("7");
    (*manifest.Model().mutable_bundlesmap())["levels~1"].set_bundlename("levels~1");
    WriteFile(folder.path / "videos/intro.ogv", "a video");
    const GameServer server("{}", {}, "{}",
                            {manifest.Encode(), folder.path / "bundles", {}, folder.path / "videos"});
    for (const auto& [path, body] :
         {std::pair<std::string, std::string>("1000000/ManifestVersion-main-qa.json",
                                              R"({"ManifestHash":"7","BuildId":0,"Ref":""})"),
          {"1.0.0/BundleManifest_1000000~7.bytes", manifest.Encode()},
          {"1.0.0/levels~1", "the levels"},
          {"1.0.0/../secret", ""},
          {"1.0.0/", ""}}) {
        EXPECT_EQ(Ask({.url = server.Address() + "/content/AssetBundles/Android/" + path,
                       .headers = {},
                       .body = {}})
                      .body,
                  body);
    }
    // The videos have a path of their own, so steps upwards are tried here again. An empty body
    // stands for anything that isn't handed out.
    for (const auto& [path, body] : {std::pair("intro.ogv", "a video"), {"../secret", ""}, {"..", ""}}) {
        EXPECT_EQ(Ask({.url = server.Address() + "/content/videos/" + path, .headers = {}, .body = {}}).body,
                  body);
    }
}

// The player keeps the id "1" over plain restarts, after the file was spoilt, and after it was
// removed.
TEST(GameServerTest, KnowsItsPlayersWhateverHappensToTheirFile) {
    const LogRecorder log;
    const TempFolder data;
    std::string key;
    // One whole life of a server: it starts, signs the player in by the key of the time before,
    // and is gone when the lambda returns. The first call has an empty key and gets one from the
    // answer.
    const auto idAfterStart = [&] {
        const GameServer server("{}", data.path);
        Value player = SignIn(server, "key", key);
        key = player["key"].Text();
        return std::string(player["userId"].Text());
    };
    for (int start = 0; start < 2; ++start) EXPECT_EQ(idAfterStart(), "1");
    // An empty file, valid JSON that isn't a map, and JSON that breaks off. The second start after
    // each shows that the first left a usable state behind.
    for (const char* spoilt : {"", "[1]", "{\"a\":"}) {
        WriteFile(data.path / "server.json", spoilt);
        EXPECT_EQ(idAfterStart(), "1") << spoilt;
        EXPECT_EQ(idAfterStart(), "1") << spoilt;
    }
    std::filesystem::remove(data.path / "server.json");
    EXPECT_EQ(idAfterStart(), "1");
}

// A win that can't be saved is answered with 500, so the game will report it again. The repetition
// must not be counted as a second win.
TEST(GameServerTest, AWonLevelThatCantBeWrittenDownComesAgainAndCountsOnce) {
    const LogRecorder log;
    const TempFolder data;
    const FullDisk disk(data.path / "server.json");
    const GameServer server("{}", data.path);
    const std::vector<std::pair<std::string, std::string>> signature{
        {"Authorization", "Bearer " + std::string(SignIn(server, "key", "")["token"].Text())}};
    const std::string board = server.Address() + "/leaderboard/levels-completed-times";
    // The win happens now, so that it belongs to the week whose board is asked for below.
    const double now = static_cast<double>(NowMs());
    const std::string won =
        ToMessagePack(Value(Value::Map{{"data", Value::List{Value::Map{{"level", 7}, {"timestamp", now}}}}}));
    const auto tell = [&] {
        return Ask({.method = "POST", .url = board, .headers = signature, .body = won}).status;
    };
    EXPECT_EQ(tell(), 500);
    disk.MakeRoom();
    // Any request will do: what couldn't be written before is written along with the next one.
    // This one reports no win, so the file must come from what was still pending.
    Ask({.url = server.Address() + "/features", .headers = signature, .body = {}});
    EXPECT_TRUE(ReadFile(data.path / "server.json")) << "who has come meanwhile isn't a stranger tomorrow";
    // Exactly the same body as in the failed attempt, timestamp included; that is how the score
    // below can stay at 1 instead of becoming 2.
    EXPECT_EQ(tell(), 200);
    Value weekly;
    FromMessagePack(Ask({.url = board + "/weekly", .headers = signature, .body = {}}).body, weekly);
    const auto* rows = weekly["leaderboard"].As<Value::List>();
    ASSERT_TRUE(rows);
    // Looks for the player's row by id, "1" for the first player in a fresh folder, so that
    // neither its place nor other rows matter.
    const auto own =
        std::ranges::find(*rows, "1", [](const Value& row) { return row.Find("userId")->Text(); });
    ASSERT_NE(own, rows->end());
    EXPECT_EQ(own->Find("score")->Number(), 1);
}

// No request follows once there is room, so the pending state has to be on the disk by the time
// the server is destroyed at the end of the inner block.
TEST(GameServerTest, WritesDownAtItsEndWhatTheDiskHadNoRoomFor) {
    const LogRecorder log;
    const TempFolder data;
    const FullDisk disk(data.path / "server.json");
    {
        const GameServer server("{}", data.path);
        SignIn(server, "key", "");
        disk.MakeRoom();
    }
    EXPECT_TRUE(ReadFile(data.path / "server.json"));
}

// Three damaged players: "a" isn't a map, "b" has a number for its id, and "c" has a good id but
// wrong types in its other fields. Only "c" can be kept, and without those fields.
TEST(GameServerTest, LeavesOutWhatMakesNoSense) {
    const LogRecorder log;
    const TempFolder data;
    WriteFile(
        data.path / "server.json",
        R"({"a":1,"b":{"userId":2},"c":{"userId":"7","letters":[],"purchases":3,"weeks":"x","run":[1]}})");
    const GameServer server("{}", data.path);
    const Value player = SignIn(server, "key", "c");
    EXPECT_EQ(player.Find("userId")->Text(), "7");
    // The key "a" is treated as a new player's. The id is 8, one above the 7 that was kept, so
    // that no two players share one.
    EXPECT_EQ(SignIn(server, "key", "a").Find("userId")->Text(), "8");
    // These two need the letters, purchases and weeks that had the wrong types in the file, and
    // must answer all the same.
    for (const char* path : {"/mailbox/inbox", "/leaderboard/levels-completed-times/weekly"}) {
        EXPECT_EQ(Ask({.url = server.Address() + path,
                       .headers = {{"Authorization", "Bearer " + std::string(player.Find("token")->Text())}},
                       .body = {}})
                      .status,
                  200);
    }
}

// The address ends with the key, so cutting at the last slash leaves the bare origin. Tried are no
// key, another key, and the right key with one letter more, which a mere comparison of the
// beginning would let in.
TEST(GameServerTest, RequestsWithoutTheKeyFindNothing) {
    const GameServer server("{}", {});
    const std::string address = server.Address(), withoutKey = address.substr(0, address.rfind('/'));
    const std::string request = ToMessagePack(Value(Value::Map{{"identifier", "device"}}));
    for (const std::string& wrong : {withoutKey, withoutKey + "/ABC", address + "A"}) {
        EXPECT_EQ(Ask({.method = "POST", .url = wrong + "/signin", .headers = {}, .body = request}).status,
                  403);
    }
}

/// Each connection takes one of the files that the game may have open, and the game needs some to save.
TEST(GameServerTest, TooManyConnectionsHaveToWait) {
    const GameServer server("{}", {});
    const std::string address = server.Address();
    sockaddr_in place{};
    place.sin_family = AF_INET;
    // The port is followed by the key, but std::stoi stops at the slash.
    place.sin_port = htons(static_cast<uint16_t>(std::stoi(address.substr(address.rfind(':') + 1))));
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    // Counts the open files of this process, which holds both ends of each connection. The
    // iterator's own file is in both counts and cancels out in the difference.
    const auto countFiles = [] {
        const std::filesystem::directory_iterator files("/proc/self/fd");
        return std::distance(begin(files), end(files));
    };
    const auto before = countFiles();
    constexpr int connections = 200;
    std::vector<int> silent;
    for (int i = 0; i < connections; ++i) {
        silent.push_back(socket(AF_INET, SOCK_STREAM, 0));
        // Connecting succeeds even while the server isn't accepting, since the kernel completes
        // the handshake and queues the connection.
        ASSERT_EQ(connect(silent.back(), reinterpret_cast<const sockaddr*>(&place), sizeof place), 0);
    }
    // Gives the server time to accept as many as it is willing to.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    // What remains after taking off the test's own 200 sockets is what the server has opened. If
    // it accepted everybody, that would be 200 and not at most 64.
    EXPECT_LE(countFiles() - before - connections, 64);
    for (const int socket : silent) close(socket);
    // Getting 401 here is good news: the request had the right key and was answered, so the server
    // has recovered from the silent connections.
    EXPECT_EQ(Ask({.url = address + "/features", .headers = {}, .body = {}}).status, 401);
}

// A page is a list of strings that are joined. "messages" lies beside "pages" in the same content
// and must not be readable this way.
TEST(GameServerTest, PeopleReadItsPagesWithoutItsKey) {
    const GameServer server("{}", {}, R"({"pages":{"hello":["<h1>Hello","</h1>"]},"messages":[]})");
    const std::string origin = server.Address().substr(0, server.Address().rfind('/'));
    EXPECT_EQ(Ask({.url = origin + "/pages/hello", .headers = {}, .body = {}}).body, "<h1>Hello</h1>");
    EXPECT_EQ(Ask({.url = origin + "/pages/messages", .headers = {}, .body = {}}).status, 403);
}

// A cut answer has to end as an error and not as a short success. The late one is given only 100
// ms, so the client gives up first.
TEST(GameServerTest, CanCutItsAnswersAndBeLate) {
    GameServer server("{}", {});
    server.SetTrouble(GameServer::Trouble::Cut);
    const std::string request = ToMessagePack(Value(Value::Map{{"identifier", "device"}}));
    const HttpRequest signIn{
        .method = "POST", .url = server.Address() + "/signin", .headers = {}, .body = request};
    EXPECT_EQ(Ask(signIn).end, HttpEnd::Error);
    server.SetTrouble(GameServer::Trouble::Late);
    EXPECT_EQ(Ask(signIn, 100).end, HttpEnd::TimedOut);
}

// Uses the small server directly, with a handler that sends the path back. The slow question is
// asked first but must be answered last.
TEST(GameServerTest, ALateAnswerHoldsNobodyUp) {
    const SmallHttpServer server([](const SmallHttpServer::Request& request) -> SmallHttpServer::Reply {
        return {.body = request.path, .delayMs = request.path == "/late" ? 300 : 0};
    });
    HttpClient client;
    std::string answers;
    for (const char* path : {"/late", "/soon"}) {
        client.Send({.url = "http://127.0.0.1:" + std::to_string(server.Port()) + path, .headers = {}},
                    [&](const HttpReply& reply) { answers += reply.body; });
        // Ten waits of 5 ms are about 50 ms, far less than the delay of 300 ms, so "/late" is
        // still pending when "/soon" is sent.
        for (int i = 0; i < 10; ++i) {  // it is on its way before the next one
            client.Wait(5);
            client.Poll();
        }
    }
    while (client.IsBusy()) {
        client.Wait(10);
        client.Poll();
    }
    EXPECT_EQ(answers, "/soon/late");
}

/// After how many milliseconds of a script's time each question has its answer.
std::map<std::string, int64_t> LatenessOf(const std::vector<std::string>& questions, uint64_t seed) {
    // Time moves in frames of 20 ms, so what is measured is a multiple of 20: an answer due after
    // 310 ms is seen at 320.
    constexpr int64_t start = 1'766'361'600'000, frame = 20;
    StepNowMs(start);
    GameServer server("{}", {});
    server.SetTrouble(GameServer::Trouble::Late);
    server.SetSeed(seed);
    HttpClient client;
    std::map<std::string, int64_t> lateness;
    // Each callback keeps a copy of its question, as the answers arrive only later, in whatever
    // order their lateness gives.
    for (const std::string& question : questions)
        client.Send({.url = server.Address() + question, .headers = {}, .body = {}},
                    [&, question](const HttpReply&) { lateness[question] = NowMs() - start; });
    // The first round sets the clock to the start itself; after that it moves one frame each round
    // until every question is answered.
    for (int64_t now = start; client.IsBusy(); now += frame) {
        StepNowMs(now);
        // The clock may go on only when all open requests are being held back as late. Otherwise
        // the speed of the machine would decide in which frame an answer is seen, and equal seeds
        // would give unequal results.
        while (client.CountOpen() > LateAnswer::CountHeld()) {
            client.Wait(1);
            client.Poll();
        }
    }
    // The stepped time must not stay behind for the tests that run after this.
    StepNowMs(0);
    return lateness;
}

// The second run asks in another order and must still get the same times, so lateness hangs on the
// seed and the question and not on who came first. Another seed has to change something.
TEST(GameServerTest, AScriptPlaysOnWhileAnswersAreLateAndEquallySoForEqualSeeds) {
    const auto lateness = LatenessOf({"/features", "/users", "/support"}, 7);
    EXPECT_EQ(lateness, LatenessOf({"/support", "/features", "/users"}, 7));
    EXPECT_NE(lateness, LatenessOf({"/features", "/users", "/support"}, 8));
    for (const auto& [question, milliseconds] : lateness) {
        EXPECT_GE(milliseconds, 300) << question;
        // 5020 is 5000 and one frame, because an answer may be seen up to a frame after it is due.
        EXPECT_LE(milliseconds, 5020) << question;
    }
}

// News goes over a WebSocket. A signed-in player fetches a token by HTTP, shows it as the first
// message, and then attaches to channels by name.
TEST(GameServerTest, TellsPlayersTheirOwnNewsAndNobodyElse) {
    const GameServer server(R"({"samuraiBlitz":{"data":{},"cycle":{"days":7}}})", {},
                            R"({"messages": [{"id": "later", "afterLevel": 2}]})");
    const Value player = SignIn(server, "afid", "device");
    const auto ask = [&](const std::string& method, const std::string& path, const Value& message) {
        return Ask({.method = method,
                    .url = server.Address() + path,
                    .headers = {{"Authorization", "Bearer " + std::string(player.Find("token")->Text())}},
                    .body = method == "GET" ? "" : ToMessagePack(message)});
    };
    EXPECT_EQ(Ask({.method = "POST", .url = server.Address() + "/realtime/token", .headers = {}}).status,
              401);
    Value token, board;
    ASSERT_TRUE(FromMessagePack(ask("POST", "/realtime/token", Value::Map()).body, token));
    ASSERT_TRUE(
        FromMessagePack(ask("GET", "/leaderboard/levels-completed-times/weekly", Value()).body, board));

    // Each shows a token, listens to the weekly contest, and hears of the player's next win.
    int64_t wonAt = static_cast<int64_t>(std::time(nullptr)) * 1000;
    // Tells whether a connection that shows this token gets an "update" on the board's channel. It
    // gives up when the socket is over or after 2500 rounds of at least 1 ms.
    const auto hearsOfWin = [&](const Value& shown) {
        WebSocket socket(server.Address() + "/realtime");
        socket.Send(ToJson(shown));
        socket.Send(ToJson(Value(Value::Map{{"attach", *board.Find("channel")}})));
        std::string heard;
        for (int i = 0; i < 2500 && heard.empty() && !socket.IsOver(); ++i) {
            // It is attached by now.
            if (i == 200) {
                // Each win gets a new timestamp, since one reported before wouldn't count again
                // and might bring no news.
                const Value win = Value::Map{{"timestamp", ++wonAt}, {"level", 1}};
                ask("POST", "/leaderboard/levels-completed-times", Value::Map{{"data", Value::List{win}}});
            }
            for (const WebSocket::Message& message : socket.Receive()) heard += message.data;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        Value news;
        // When nothing was heard, reading the empty text fails first, and the names are never
        // looked up.
        return FromJson(heard, news) && news.Find("channel")->Text() == board.Find("channel")->Text() &&
               news.Find("name")->Text() == "update";
    };
    // All but the signature stays true, so only checking that can turn it down. The real token
    // must still work afterwards: a forged one doesn't use it up.
    Value forged = token;
    forged["mac"] = "ABCDEFGH";
    EXPECT_FALSE(hearsOfWin(forged));
    EXPECT_TRUE(hearsOfWin(token));
    EXPECT_FALSE(hearsOfWin(token)) << "it is good for one connection";

    // The same words can be pushed again.
    ASSERT_TRUE(FromMessagePack(ask("POST", "/realtime/token", Value::Map()).body, token));
    WebSocket socket(server.Address() + "/realtime");
    socket.Send(ToJson(token));
    socket.Send(ToJson(
        Value(Value::Map{{"attach", "user:" + std::string(player.Find("userId")->Text()) + ":messages"}})));
    int pushed = 0, others = 0;
    for (int i = 0; i < 5000 && pushed < 2 && !socket.IsOver(); ++i) {
        // Level 2 sets the letter "later" free. The win is reported before the first push, so an
        // unwanted message about it has time to arrive while the loop still waits for the second.
        if (i == 200) {
            const Value win = Value::Map{{"timestamp", ++wonAt}, {"level", 2}};
            ask("POST", "/leaderboard/levels-completed-times", Value::Map{{"data", Value::List{win}}});
        }
        // The same title and text go out twice, 400 rounds apart; dropping repeated messages would
        // leave the count at 1.
        if (i == 200 || i == 600) ask("POST", "/mailbox/push", Value::Map{{"title", "Hello"}, {"text", ""}});
        for (const WebSocket::Message& message : socket.Receive())
            ++(message.data.find("Hello") != std::string::npos ? pushed : others);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_EQ(pushed, 2);
    EXPECT_EQ(others, 0) << "a letter for a won level interrupts nobody";
}

TEST(GameServerTest, TellsTheTime) {
    const GameServer server("{}", {});
    const int asking = socket(AF_INET, SOCK_DGRAM, 0);
    // A lost datagram would otherwise block the test for good; after two seconds recv gives up and
    // the check of the length fails.
    const timeval patience{2, 0};
    setsockopt(asking, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(server.TimePort()));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const char question[48] = {0x1B};
    sendto(asking, question, sizeof question, 0, reinterpret_cast<const sockaddr*>(&address), sizeof address);
    unsigned char answer[48];
    ASSERT_EQ(recv(asking, answer, sizeof answer, 0), 48);
    close(asking);
    // The seconds are in bytes 40 to 43, the highest first: 0, 0, 1, 2 would be 258. The first
    // byte is widened before its shift, because 128 or more shifted by 24 doesn't fit into an int.
    const int64_t since1900 = int64_t{answer[40]} << 24 | answer[41] << 16 | answer[42] << 8 | answer[43];
    // The answer counts from 1900 and std::time from 1970. Between them lie 70 years with 17 leap
    // days: 25567 days of 86400 seconds, which is the number taken off.
    EXPECT_NEAR(static_cast<double>(since1900 - 2'208'988'800), static_cast<double>(std::time(nullptr)), 2);
}

}  // namespace
}  // namespace vantrel

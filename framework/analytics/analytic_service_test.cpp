#include "framework/analytics/analytic_service.h"

#include <gtest/gtest.h>

#include "engine/base/thread_injector.h"
#include "engine/device/device.h"
#include "engine/storage/files.h"
#include "framework/analytics/analytic_app_launched_event_handler.h"
#include "framework/analytics/analytics_local_save.h"
#include "framework/analytics/analytics_provider.h"
#include "framework/core/debugger.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/net/http_service.h"
#include "framework/platform/device_service.h"
#include "test_support/core_services.h"
#include "test_support/small_server.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

constexpr auto Completed = EventCategory::completed;

/// A server that answers when the test says so.
struct Server : IAnalyticsProvider {
    bool IsReady() const override { return isReady; }
    void Send(std::span<const Value> events, Done done) override {
        requests.emplace_back(events.begin(), events.end());
        answer = std::move(done);
    }
    Value GetProperty(std::string_view key) const override {
        return key == "user_level" ? Value(level) : Value();
    }

    void Answer(const Result& result = {}) { std::exchange(answer, {})(result); }
    /// The names of the events in the last request.
    std::string Names() const {
        std::string names;
        for (const Value& event : requests.back())
            names += std::string(event.Find("event_name")->Text()) + " ";
        return names;
    }

    std::vector<Value::List> requests;
    Done answer;
    bool isReady = true;
    int level = 3;
};

struct GameRun {
    explicit GameRun(const std::filesystem::path& folder,
                     const std::string& config = R"("StartBatchingAfter":3)")
        : preferences(folder / "preferences.json") {
        core.assets.data["config/production/LoggerConfig"] = R"({"EnablesLogs":false})";
        core.assets.data["config/production/AnalyticsServiceConfig"] =
            R"({"EnableAnalyticsEmit":true,)" + config + "}";
        core.services.Inject<ABTestingService>(std::make_shared<ABTestingService>(core.preferences));
        core.services.Inject<LoggerService>(std::make_shared<LoggerService>(mainThread));
        analytics = &core.services.Inject<IAnalyticsService>(
            std::make_shared<AnalyticService>(preferences, folder / "analytics.json", onQuit));
        analytics->SetProvider(server);
    }
    ~GameRun() { core.services.DisposeAllServices(); }

    Preferences preferences;
    ThreadInjector mainThread;
    Event<> onQuit;
    CoreServices core;
    std::shared_ptr<Server> server = std::make_shared<Server>();
    IAnalyticsService* analytics;
};

TEST(AnalyticsServiceTest, SendsTheFirstEventsAtOnceAndLaterOnesTogether) {
    const TempFolder folder;
    GameRun run(folder.path, R"("StartBatchingAfter":3,"AnalyticsEventsBatchCapacity":2)");
    run.analytics->Emit("second", Completed);
    EXPECT_EQ(run.server->Names(), "app_start second ");
    run.analytics->Emit("third", Completed);
    EXPECT_EQ(run.server->requests.size(), 1u) << "one request at a time";
    run.server->Answer();
    EXPECT_EQ(run.server->requests.size(), 1u);
    run.analytics->Emit("fourth", Completed);
    EXPECT_EQ(run.server->Names(), "third fourth ");
    run.server->Answer();
    run.analytics->Emit("fifth", Completed);
    EXPECT_EQ(run.server->requests.size(), 2u);
    for (int second = 0; second < 11; ++second) run.core.Step(1);
    EXPECT_EQ(run.server->Names(), "fifth ");
}

TEST(AnalyticsServiceTest, WhatWaitsForTheSignInGoesFirst) {
    const TempFolder folder;
    {
        GameRun run(folder.path);
        run.server->isReady = false;
        run.analytics->Emit("killed", Completed);
        run.preferences.SaveNow();
    }
    GameRun run(folder.path, R"("StartBatchingAfter":9)");
    run.analytics->Emit("played", Completed);
    run.server->Answer();
    EXPECT_EQ(run.server->Names(), "app_start killed ");
    run.server->Answer();
    run.server->isReady = false;
    run.analytics->Emit("first", Completed);
    run.analytics->Emit("second", Completed);
    EXPECT_FALSE(run.server->answer);
    run.server->isReady = true;
    run.analytics->Emit("signin", Completed);
    EXPECT_EQ(run.server->Names(), "first second signin ");
    run.server->Answer();
    EXPECT_FALSE(run.server->answer) << "told once is enough";
    EXPECT_FALSE(run.preferences.Has("analytics_lost_batches"));
}

TEST(AnalyticsServiceTest, LosesNothingWithoutAServer) {
    constexpr std::string_view key = "analytics_lost_batches";
    const TempFolder folder;
    std::string id;
    {
        GameRun run(folder.path, R"("StartBatchingAfter":9)");
        run.analytics->Emit("played", Completed, {{"coins", 5}, {"isFirst", true}});
        id = run.server->requests.back().back().Find("id")->Text();
        run.server->Answer(Result::Failure("no connection"));
        EXPECT_TRUE(run.preferences.Has(key)) << "the game may be killed";
        run.analytics->Emit("odd", Completed);
        run.server->Answer(Result::Failure("makes no sense", 400));
        run.onQuit.Raise();
        run.analytics->Emit("paid", Completed);
        Debugger::LogError("too late");
        run.analytics->Dispose();
        run.analytics->Emit("too late", Completed);
    }
    GameRun run(folder.path, R"("StartBatchingAfter":9)");
    run.analytics->Emit("again", Completed);
    EXPECT_EQ(run.server->Names(), "app_start again ");
    run.server->Answer();
    EXPECT_EQ(run.server->Names(), "app_start played ");
    const Value& played = run.server->requests.back()[1];
    EXPECT_EQ(played.Find("id")->Text(), id) << "by this the server knows what it has already";
    EXPECT_EQ(played.Find("coins")->Text(), "5");
    EXPECT_EQ(played.Find("isFirst")->Text(), "True");
    run.server->Answer();
    EXPECT_EQ(run.server->Names(), "odd ");
    run.server->Answer(Result::Failure("makes no sense", 400));
    EXPECT_EQ(run.server->Names(), "disconnected ") << "one that is refused holds up none of the others";
    run.server->Answer();
    EXPECT_EQ(run.server->Names(), "paid ") << "by a popup that closed with the game";
    run.server->Answer();
    EXPECT_FALSE(run.server->answer);
    run.analytics->Emit("more", Completed);
    run.server->Answer();
    EXPECT_EQ(run.server->Names(), "odd ");
    run.server->Answer();
    EXPECT_FALSE(run.preferences.Has(key)) << "told once is enough";
}

TEST(AnalyticsLocalSaveTest, KeepsTheNewestEvents) {
    Preferences preferences;
    AnalyticsLocalSave save(preferences, {});
    for (int i = 0; i < 300; ++i)
        save.SaveBatch({Value::Map{{"event_name", i}}, Value::Map{{"event_name", "second"}}});
    const AnalyticsLocalSave read(preferences, {});
    ASSERT_EQ(read.LostBatches().size(), 250u);
    EXPECT_EQ(read.LostBatches().front()->events.front().Find("event_name")->Text(), "50");
}

TEST(AnalyticsLocalSaveTest, PopupsAndButtonsGoFirst) {
    Preferences preferences;
    AnalyticsLocalSave save(preferences, {});
    for (int i = 0; i < 400; ++i)
        save.SaveBatch({Value::Map{{"event_name", "btn_pressed"}}, Value::Map{{"event_name", "egs"}}});
    std::map<std::string, int, std::less<>> kept;
    for (const auto& batch : save.LostBatches()) {
        for (const Value& event : batch->events) ++kept[std::string(event.Find("event_name")->Text())];
    }
    EXPECT_EQ(kept["egs"], 400);
    EXPECT_EQ(kept["btn_pressed"], 100);
}

TEST(AnalyticsLocalSaveTest, ReadsWhatOtherGamesHaveLeft) {
    const TempFolder folder;
    const auto formerFile = folder.path / "analytics.json";
    Preferences preferences(folder.path / "preferences.json");
    preferences.SetText("analytics_lost_batches",
                        R"({"LocalLostBatches":[{"LocalLostBatch":[
                            {"Name":"a","Propertie_Keys":["event_name","coins"],"Propertie_Values":["a"]}]},
                            {"LocalLostBatch":[{"Name":"b","Propertie_Keys":["event_name"],"Propertie_Values":["b"]}]}]})");
    WriteFile(formerFile, R"([{"event_name":"c","coins":5},"?"])");
    for (int start = 0; start < 2; ++start) {
        std::string names;
        const AnalyticsLocalSave save(preferences, formerFile);
        for (const auto& batch : save.LostBatches()) {
            for (const Value& event : batch->events) names += event.Find("event_name")->Text();
        }
        EXPECT_EQ(names, "abc");
        EXPECT_FALSE(std::filesystem::exists(formerFile));
    }
    preferences.SetText("analytics_lost_batches", "{");
    EXPECT_TRUE(AnalyticsLocalSave(preferences, formerFile).LostBatches().empty());
}

TEST(AnalyticsServiceTest, AddsWhatTheEventIsConfiguredToCarry) {
    const TempFolder folder;
    GameRun run(folder.path,
                R"("AnalyticsKeys":["user_level","unknown"],"EventKeys":{"bought":["timestamp"]},
                                            "EventsWithDuration":["popup_loaded"])");
    const auto emit = [&](auto name, EventCategory category, Value::Map properties = {}) {
        run.analytics->Emit(name, category, std::move(properties));
        if (run.server->answer) run.server->Answer();
        return run.server->requests.back().back();
    };
    const Value bought = emit("bought", Completed);
    EXPECT_EQ(*bought.Find("user_level"), Value(3));
    EXPECT_TRUE(bought.Find("timestamp"));
    EXPECT_FALSE(bought.Find("unknown"));
    EXPECT_EQ(*emit("played", Completed, {{"user_level", 9}}).Find("user_level"), Value(9))
        << "the caller knows better";

    EXPECT_FALSE(emit(EventName::popup_loaded, Completed).Find("duration"));
    for (const auto& [seconds, duration] : {std::pair(1.5f, "1500"), std::pair(45.f, "30000")}) {
        emit(EventName::popup_loaded, EventCategory::intent);
        run.core.Step(seconds);
        EXPECT_EQ(emit(EventName::popup_loaded, Completed).Find("duration")->Text(), duration);
        EXPECT_EQ(emit(EventName::popup_loaded, Completed).Find("duration")->Text(), "0");
    }
}

TEST(AnalyticsServiceTest, ReportsAnErrorAgainOnlyAfterSomethingElse) {
    const TempFolder folder;
    GameRun run(folder.path, R"("StartBatchingAfter":0,"KnownIssues":["known"],"MaxUniqueErrorReporting":3)");
    const auto sent = [&] {
        if (run.server->answer) run.server->Answer();
        for (int second = 0; second < 11; ++second) run.core.Step(1);
        return run.server->Names();
    };
    for (int i = 0; i < 2; ++i) Debugger::LogError("brøken");
    Debugger::LogError("known: nobody minds");
    EXPECT_EQ(sent(), "app_start client_exception ");
    EXPECT_EQ(run.server->requests.back().back().Find("error_short_hash_key")->Text(),
              "22444f71838add16379073474bbc8e49")
        << "the server computes it too: MD5 of br?ken";
    run.analytics->Emit("tap", Completed);
    Debugger::LogError("brøken");
    EXPECT_EQ(sent(), "tap ") << "it has been seen three times";
}

TEST(AnalyticsServiceTest, TellsOfTheLaunchBeforeAnybodySignsIn) {
    std::string received;
    const SmallServer server([&](const std::string& request) {
        received = request;
        return "200 OK\r\n\r\nCounted";
    });
    int errors = 0;
    const Subscription heard = Debugger::OnErrorReceived.Add(
        [&](std::string_view, std::string_view, std::string_view) { ++errors; });
    HttpClient client;
    Device device({}, {});
    CoreServices core;
    core.assets.data["config/production/HTTPServiceConfig"] = "{}";
    core.assets.data["config/production/AnalyticAppLaunchEventConfig"] = R"({"ServerUrl":"{server}/launch"})";
    core.clock.SetUtc(UtcTime(std::chrono::milliseconds(1234)));
    core.services.Inject<HTTPService>(std::make_shared<HTTPService>(client));
    auto& installation = core.services.Inject<DeviceService>(
        std::make_shared<DeviceService>(device, core.preferences, core.clock, "seed"));
    core.services.Inject<AnalyticAppLaunchedEventHandler>(
        std::make_shared<AnalyticAppLaunchedEventHandler>(server.url, "1001"));
    while (client.IsBusy()) {
        client.Wait(2);
        client.Poll();
    }
    EXPECT_TRUE(received.starts_with("POST /launch")) << received;
    EXPECT_NE(received.find("Content-Type: application/json\r\n"), std::string::npos) << received;
    EXPECT_TRUE(received.ends_with(
        R"({"local_player_id":")" + installation.GetLocalPlayerID() +
        R"(","fbuid":"1001","platform_type":"Android","app_seed":"seed","timestamp":1234})"))
        << received;
    EXPECT_EQ(errors, 0) << "nobody minds the answer";
    core.services.DisposeAllServices();
}

}  // namespace
}  // namespace vantrel

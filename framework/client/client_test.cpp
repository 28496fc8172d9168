#include "framework/client/client.h"

#include <gtest/gtest.h>

#include "engine/bundles/bundle_writer.h"
#include "engine/records/json.h"
#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "framework/flow/action_service.h"
#include "framework/flow/mono_service.h"
#include "framework/net/connection_service_interface.h"
#include "framework/overlays/components.h"
#include "framework/popups/popup_service.h"
#include "framework/socket/socket_service.h"
#include "framework/ui/base_view.h"
#include "framework/ui/components.h"
#include "test_support/log_recorder.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

/// A game that only notes what it finds when it is its turn.
class SmallClient : public Client {
public:
    SmallClient(Runtime& runtime, Options options, std::string& calls)
        : Client(runtime, std::move(options)), _calls(calls) {}

protected:
    void InitializeAnalyticsProvider() override { _calls += "analytics:" + Standing() + " "; }
    void InitializeGame() override { _calls += "game:" + Standing() + " "; }

private:
    std::string Standing() {
        const auto* mono = Services().Find<MonoService>();
        const auto* popups = Services().Find<PopupService>();
        return std::string(mono && mono->IsInitialized() ? "core" : "") +
               (popups && popups->IsInitialized() ? "+popups" : "");
    }

    std::string& _calls;
};

class ClientTest : public testing::Test {
protected:
    ClientTest() {
        BundleWriter bundle;
        for (const char* config :
             {"production/MonoConfig", "Common/PopupServiceConfig", "Common/AssetBundlesConfig",
              "Common/ReloadServiceConfig", "Common/ReloadScreenServiceConfig",
              "Common/LoadingScreenServiceConfig", "Common/InternetConnectionConfig", "Common/SocketConfig",
              "Common/SystemAlertConfig"}) {
            bundle.AddData("config", config, "{}");
        }
        bundle.AddData("views", "ReloadScreen",
                       R"({"at": "fill", "BaseView": {}, "FadeTransition": {"_animateTime": 0.3}})");
        WriteFile(folder.path / "resources", bundle.Finish());
        runtime.emplace(RunOptions{.data = folder.path,
                                   .content = folder.path,
                                   .arguments = {},
                                   .isVisible = false,
                                   .isStepped = true});
        runtime->components.Add(AddFrameworkUiComponents);
        runtime->components.Add(AddOverlayComponents);
        Start();
    }
    void Start() {
        client.reset();
        client = std::make_unique<SmallClient>(
            *runtime,
            Client::Options{.environment = Environment::production, .onRestart = [this] { Start(); }}, calls);
        client->Start();
    }
    void Steps(int count) {
        for (int i = 0; i < count; ++i) runtime->Step(0.1, 0.1);
    }
    std::string Calls() { return std::exchange(calls, {}); }
    int Saved(const char* key) { return Preferences(folder.path / "preferences.json").GetInt(key, 0); }

    TempFolder folder;
    std::string calls;
    std::optional<Runtime> runtime;
    std::unique_ptr<SmallClient> client;
};

TEST_F(ClientTest, StartsInItsOrderAndOnlyOnce) {
    EXPECT_EQ(Calls(), "analytics:core game:core+popups ");
    const LogRecorder log;
    {
        SmallClient second(*runtime, {}, calls);
        second.Start();
    }
    EXPECT_EQ(Calls(), "");
    int frames = 0;
    const Subscription updates =
        client->Services().Resolve<MonoService>()->OnUpdate.Add([&](float) { ++frames; });
    runtime->Step(0.1, 0.1);
    EXPECT_EQ(frames, 1);  // the first one goes on
}

TEST_F(ClientTest, AQuitKeepsWhatItsListenersWrite) {
    Subscriptions quits;
    quits.push_back(client->OnClientQuit.Add([&] {
        EXPECT_NE(client->Services().Resolve<PopupService>(), nullptr);
        runtime->preferences.SetInt("left", runtime->preferences.GetInt("left", 0) + 1);
        client->RestartApp("too late");
    }));
    runtime->OnQuit.Raise();
    client->QuitApplication();
    EXPECT_EQ(Saved("left"), 1);
    Calls();
    runtime->Step(0.1, 0.1);
    EXPECT_EQ(Calls(), "");
}

TEST_F(ClientTest, ARestartMakesANewOne) {
    Calls();
    Subscriptions quits;
    quits.push_back(client->OnClientQuit.Add([&] { runtime->preferences.SetInt("left", 5); }));
    runtime->scene.Create("screen");
    const SmallClient* first = client.get();
    Client::RestartApplication("for a test");
    client->RestartApp("again");
    EXPECT_EQ(client.get(), first);  // whoever asked may still be at work
    EXPECT_EQ(Calls(), "");
    Steps(2);
    EXPECT_NE(runtime->scene.Find("screen"), nullptr) << "the cover has yet to come";
    Steps(3);
    EXPECT_EQ(Calls(), "analytics:core game:core+popups ");
    EXPECT_EQ(Saved("left"), 5);
    EXPECT_EQ(runtime->scene.Find("screen"), nullptr);
    EXPECT_NE(runtime->scene.Find("ReloadScreen"), nullptr);
    Steps(5);
    EXPECT_EQ(runtime->scene.Find("ReloadScreen"), nullptr);
    EXPECT_EQ(Calls(), "");

    // The player quits before it comes to that.
    client->RestartApp("for a test");
    client.reset();
    Steps(6);
    EXPECT_EQ(Calls(), "");
}

TEST_F(ClientTest, ALongStartIsNoRest) {
    runtime->Step(9, 9);
    EXPECT_EQ(runtime->RestAfter(0.01, 0.01), 0);
}

TEST_F(ClientTest, ButtonsTurnThePagesOfTheirView) {
    Value text;
    ASSERT_TRUE(FromJson(R"({"BaseView": {"_viewStates": ["a", "b", "c"]},
        "children": [{"name": "a"}, {"name": "b"}, {"name": "c"}]})",
                         text));
    SceneObject& object = runtime->views.Build(runtime->scene, text, nullptr, "test");
    const auto run = [&](const char* action, std::any data) {
        client->Services().Resolve<ActionService>()->RunAction(action,
                                                               {std::move(data), object.Get<BaseView>()}, {});
        Steps(2);
        std::string shown;
        for (const auto& page : object.Children()) shown += page->IsActive() ? page->Name() : "";
        return shown;
    };
    EXPECT_EQ(run("NextViewState", {}), "a");
    EXPECT_EQ(run("NextViewState", {}), "b");
    EXPECT_EQ(run("SetViewState", 2), "c");
    EXPECT_EQ(run("SetViewState", 3), "c") << "there is no such page";
}

TEST_F(ClientTest, ALostConnectionIsShownUntilItIsBack) {
    const LogRecorder log;
    auto* socket = client->Services().Resolve<SocketService>();
    const auto isAwaited = [&](SocketConnectionStatus status) {
        socket->OnConnectionStatusChange.Raise(SocketService::StatusResult(status));
        Steps(2);
        return runtime->scene.Find("Connection Loading Screen") != nullptr;
    };
    EXPECT_FALSE(isAwaited(SocketConnectionStatus::NotInitialized));
    EXPECT_TRUE(isAwaited(SocketConnectionStatus::Reconnect));
    EXPECT_TRUE(isAwaited(SocketConnectionStatus::Reconnect));
    EXPECT_FALSE(isAwaited(SocketConnectionStatus::Connected));

    std::vector<ConnectionStatus> answers;
    const auto note = [&](const ResultOf<ConnectionStatus>& answer) {
        EXPECT_TRUE(answer.Success());
        answers.push_back(answer.Data);
    };
    auto* connection = client->Services().Resolve<IConnectionService>();
    connection->CheckConnection(note, false);  // without a first connection, none is missed
    connection->CheckConnection(note, true);
    socket->Connect("http://127.0.0.1:1", {}, {});
    for (int i = 0; i < 1000 && answers.size() < 2; ++i) Steps(1);
    connection->CheckConnection(note, false);
    EXPECT_EQ(answers, (std::vector{ConnectionStatus::Connected, ConnectionStatus::NoSocketConnection,
                                    ConnectionStatus::NoSocketConnection}));
}

TEST_F(ClientTest, ThePlayersAbsenceEndsTheConnection) {
    const auto* socket = client->Services().Resolve<SocketService>();
    runtime->Step(899, 899);
    runtime->input.PointerDown(runtime->scene, {});
    runtime->Step(0.1, 0.1);
    runtime->Step(899, 899);
    EXPECT_FALSE(socket->ForcedDisconnect());
    runtime->Step(2, 2);
    EXPECT_TRUE(socket->ForcedDisconnect());
}

TEST_F(ClientTest, BeginsAnewForWhoeverComesBackWithTheMouse) {
    Calls();
    runtime->OnFocusChanged.Raise(false);
    runtime->Step(0.1, 900);
    runtime->input.PointerMoved(runtime->scene, {1, 1});
    Steps(1);
    runtime->OnFocusChanged.Raise(true);
    Steps(6);
    EXPECT_EQ(Calls(), "analytics:core game:core+popups ");
}

}  // namespace
}  // namespace vantrel

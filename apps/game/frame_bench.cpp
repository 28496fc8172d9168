#include <benchmark/benchmark.h>
#include <GLES3/gl3.h>

#include "apps/game/session.h"
#include "engine/render/renderer.h"
#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "framework/core/running_services.h"
#include "framework/popups/popup_service.h"
#include "game/lobby/settings/settings_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {
namespace {

/// The whole game, with a player who has come to the lobby, on an old laptop's screen.
class Lobby {
public:
    Lobby() {
        std::filesystem::remove_all(_options.data);
        _runtime.emplace(RunOptions{.data = _options.data,
                                    .content = ContentFolder(),
                                    .windowSize = {1366, 768},
                                    .isVisible = false,
                                    .isStepped = true});
        VantrelClient::AddComponents(*_runtime);
        _runtime->preferences.SetInt("PrivacyPolicy", 1);
        _session.emplace(*_runtime, _options, [this](Client& client) {
            auto* user = client.Services().Resolve<FeatureResolver>()->Resolve<UserStateFeature>();
            _start = user->OnUserStateFetched.Add([](UserStateData& data) { data.currentLevel = 20; });
        });
        Wait(10);
        RunningServices::Find<PopupService>()->CloseAllPopups(PopupCloseCommand::Close);
        Wait(2);
        _runtime->TakePicture();  // opens the window
    }

    void Step() {
        _runtime->AwaitAnswers();
        _runtime->Step(1 / 60.0, 1 / 60.0);
    }
    void Wait(double seconds) {
        for (double passed = 0; passed < seconds; passed += 1 / 60.0) Step();
    }
    void Draw() {
        GetRenderer().Draw(_runtime->scene);
        glFinish();
    }
    Renderer& GetRenderer() { return *_runtime->scene.Engine().renderer; }

private:
    Options _options{.data = TemporaryFolder() / "vantrel_frame_bench"};
    std::optional<Runtime> _runtime;
    std::optional<Session> _session;
    Subscription _start;
};

/// In processor time of all threads: without a graphics card, the driver draws on several.
void DrawLobby(benchmark::State& state, bool hasPopup) {
    Lobby lobby;
    if (hasPopup) {
        RunningServices::Find<FeatureResolver>()->Resolve<SettingsFeature>()->ShowSettingsPopup();
        lobby.Wait(2);
    }
    for (auto _ : state) {
        lobby.Step();
        lobby.Draw();
    }
    state.counters["draw calls"] = lobby.GetRenderer().DrawCalls();
}
BENCHMARK_CAPTURE(DrawLobby, alone, false)
    ->Name("frame of the lobby")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(DrawLobby, covered, true)
    ->Name("frame of a popup over the lobby")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();

}  // namespace
}  // namespace vantrel

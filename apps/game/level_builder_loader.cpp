/*
 * Keeps the level editor in a room of its own and swaps it with a game session in which the edited
 * level is tried. The editor's OnPlay leads to LoadGameplayScene, which builds the session, hands
 * it the level and then hides the room. The feature's OnLeave leads back to LoadLevelBuilder,
 * which ends the session, clears the scene and shows the room again.
 */
#include "apps/game/level_builder_loader.h"

#include "engine/runtime/runtime.h"
#include "engine/ui/canvas.h"
#include "framework/core/feature_resolver.h"
#include "game/level/builder/level_builder_feature.h"
#include "game/pastimes/daily/daily_challenge_mode.h"
#include "game/shell/start/pre_loader_feature.h"
#include "tools/editor/level_editor.h"

namespace vantrel {

LevelBuilderLoader::LevelBuilderLoader(Runtime& runtime, const Options& options)
    : _runtime(runtime), _options(options), _room(runtime.scene.Create("LevelBuilderLoader")) {
    // LoadLevelBuilder clears the scene and then uses _room again, so the room has to outlive
    // that.
    _room.KeepAcrossScenes();
    runtime.views.Create(runtime.scene, "Garden", &_room);
    SceneObject& canvas = _room.AddChild("Canvas");
    canvas.Add<Canvas>();
    auto& editor = canvas.AddChild("LevelEditor").Add<LevelEditor>();
    editor.Initialize({.Levels = SourceFolder() / "content/levels", .Data = options.data});
    // Needs options.edit to be set; Play() in main.cpp builds this class only then.
    editor.Start(*options.edit);
    _subscriptions.push_back(runtime.OnQuit.Add([&editor] { editor.KeepDraft(); }));
    _subscriptions.push_back(
        editor.OnPlay.Add([this](const LevelData& level, const LevelName& name, bool isYinYang) {
            LoadGameplayScene(level, name, isYinYang);
        }));
}

void LevelBuilderLoader::LoadGameplayScene(const LevelData& level, const LevelName& name, bool isYinYang) {
    _session.emplace(_runtime, _options, [this, level, name, isYinYang](Client& client) {
        auto* features = client.Services().Resolve<FeatureResolver>();
        auto* test = features->Resolve<LevelBuilderFeature>();
        test->SetTestLevel(level, name.GameType, isYinYang);
        // Skips the screen on which testers choose a server.
        features->Resolve<PreLoaderFeature>()->OnLoginClick.Raise();
        if (name.GameType == GameType::DailyChallenge)
            test->Original = features->Resolve<DailyChallengeMode>();
        // Mutable, because `played` moves on with each level that loads, while `name` stays the
        // edited one. If 8 follows 7, a step on from 7 sets `played` to 8, and a step back then
        // finds 7 again and gives the level in memory. A failed step leaves `played` where it was.
        test->FindNeighbour = [level, name,
                               played = name](int direction) mutable -> std::optional<LevelData> {
            const LevelFileHelper levels(SourceFolder() / "content/levels");
            const auto next = levels.FindNeighbour(played, direction);
            if (!next || next->GameType != played.GameType) return std::nullopt;
            // The one that is being edited may not be saved yet.
            const ResultOf<LevelData> found = *next == name ? ResultOf(level) : levels.TryLoadLevel(*next);
            if (found.Failed()) return std::nullopt;
            played = *next;
            return found.Data;
        };
        // Goes through the main thread's queue, since LoadLevelBuilder ends this subscription and
        // destroys the session that the event comes from.
        _leaving = test->OnLeave.Add([this] { _runtime.mainThread.Execute([this] { LoadLevelBuilder(); }); });
    });
    _room.SetActive(false);  // not before: a game that can't start leaves the editor as it is
}

void LevelBuilderLoader::LoadLevelBuilder() {
    _leaving.End();
    _session.reset();
    _runtime.scene.Clear();
    _room.SetActive(true);
}

}  // namespace vantrel

#pragma once

#include <optional>

#include "apps/game/session.h"

namespace vantrel {

class SceneObject;
struct LevelData;
struct LevelName;

/// The level editor, and the game that it starts whenever a level shall be tried.
class LevelBuilderLoader {
public:
    LevelBuilderLoader(Runtime& runtime, const Options& options);

private:
    void LoadGameplayScene(const LevelData& level, const LevelName& name, bool isYinYang);
    void LoadLevelBuilder();

    Runtime& _runtime;
    const Options& _options;
    SceneObject& _room;
    std::optional<Session> _session;
    Subscription _leaving;
    Subscriptions _subscriptions;
};

}  // namespace vantrel

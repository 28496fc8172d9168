#pragma once

#include <array>

#include "framework/core/feature_resolver.h"
#include "game/ground/debug/tester_commands.h"

namespace vantrel {

class Preferences;

// Switches that shorten the game for those who test it. Players' builds don't know them: there every answer
// is no, whatever was stored.

/// Lets a tester open everything that the server or the player's level keeps closed, for this run of the
/// game.
class DebugActivateFeature : public BaseFeature, public ITesterCommands {
public:
    bool AreFeaturesActive() const;
    void SetFeaturesActive(bool areActive) { _areFeaturesActive = areActive; }
    std::vector<TesterCommand> Commands() override {
        return {{"all_events", "opens everything for this run",
                 [this](const std::string&) { SetFeaturesActive(true); }}};
    }

private:
    bool _areFeaturesActive = false;
};

enum class DebugSkip { SkipLobbyPopups, SkipGameplayAnimations, SkipAd };

/// Lets a tester skip popups, animations or advertisements. The choice stays, but counts only once it has
/// been shown to them.
class DebugSkipAnimationFeature : public BaseFeature {
public:
    explicit DebugSkipAnimationFeature(Preferences& preferences) : _preferences(preferences) {}

    void LoadData();
    bool Skips(DebugSkip what) const;
    void SetSkip(DebugSkip what, bool skips);

private:
    Preferences& _preferences;
    std::array<bool, 3> _skips{};
};

}  // namespace vantrel

#pragma once

#include <string>

#include "framework/core/feature_resolver.h"

namespace vantrel {

class Preferences;
class SceneObject;

/// Shows beginners, once each, where to tap next.
class LobbyHintsFeature : public BaseFeature {
public:
    explicit LobbyHintsFeature(Preferences& preferences) : _preferences(preferences) {}

    /// For the button that leads into the garden.
    void ShowUpgradeButtonTooltip(SceneObject& gardenButton);
    /// For the first thing that can be bought there.
    void ShowSceneUpgradeTooltip(SceneObject& itemButton);

private:
    void ShowOnce(const char* key, const std::string& text, SceneObject& item);

    Preferences& _preferences;
};

}  // namespace vantrel

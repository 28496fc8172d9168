#pragma once

#include <string>

#include "framework/core/feature_resolver.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/stage/stage_service.h"
#include "game/level/play/ftue_records.h"

namespace vantrel {

class Preferences;
class SceneObject;

/// Shows beginners where to tap next, most of it once. A hint waits until nothing else is to be seen, and
/// leaves as soon as something comes.
class LobbyHintsFeature : public BaseFeature {
public:
    explicit LobbyHintsFeature(Preferences& preferences) : _preferences(preferences) {}

    /// Whether the player looks at the home page of the lobby. What is explained later lies there.
    std::function<bool()> IsAtHome = [] { return true; };

    /// Explains the button that leads into the garden. False when the player knows it.
    bool ShowUpgradeButtonTooltip(SceneObject& gardenButton);
    /// Explains it once more to whoever has turned to another page instead.
    void RepeatUpgradeButtonTooltip(SceneObject& gardenButton);
    /// Explains it at this visit, too, unless there is something new to explain.
    void RemindOfGarden(SceneObject& gardenButton);
    /// Whether the player has still to be led into the garden, where the first thing to buy is explained.
    bool IsSceneUpgradeTooltipAvailable() const;
    /// Explains that thing, at each visit until something was bought.
    void ShowSceneUpgradeTooltip(SceneObject& itemButton);
    /// Explains the button of something new.
    void ExplainOnce(bool FTUEData::*isKnown, const std::string& text, SceneObject& button,
                     TooltipAnchor anchor);
    /// Explains the way back to the levels, once the clovers are spent.
    void ShowCompletedTutorialGo(SceneObject& playButton);

    /// Explains the list of all gardens, from the second garden on, unless the player has seen it.
    void TryShowCheckoutCollectionTooltip(SceneObject& menuButton);
    void CollectionSeen();

private:
    bool IsInFirstGarden() const;
    bool IsFirstThingToBuy() const;
    /// Shows a hint for the first time. False when the player knows it, or has another one before their eyes.
    bool ShowOnce(const char* key, const std::string& text, SceneObject& item,
                  TooltipAnchor anchor = TooltipAnchor::Top);
    void SetSeen(const char* key);
    bool Show(TooltipData hint, std::function<void()> onShown);

    Preferences& _preferences;
    Ref<TooltipController> _hint;
    StageTurn _turn;
};

}  // namespace vantrel

#include "game/lobby/onboarding/lobby_hints_feature.h"

#include "engine/storage/preferences.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

void LobbyHintsFeature::ShowUpgradeButtonTooltip(SceneObject& gardenButton) {
    ShowOnce("garden_tutorial_pt1", "Here your clovers make the garden grow.", gardenButton);
}

void LobbyHintsFeature::ShowSceneUpgradeTooltip(SceneObject& itemButton) {
    ShowOnce("scene_item_tutorial", "Tap here to make this grow.", itemButton);
}

void LobbyHintsFeature::ShowOnce(const char* key, const std::string& text, SceneObject& item) {
    if (_preferences.Has(key)) return;
    if (!GetService<TooltipService>()->ShowTooltip(Localized(text), item)) return;
    _preferences.SetInt(key, 1);
    _preferences.Save();
}

}  // namespace vantrel

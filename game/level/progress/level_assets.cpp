#include "game/level/progress/level_assets.h"

#include "framework/core/debugger.h"

namespace vantrel {

void LoadLevelAsset(AssetBundlesService& bundles, const std::string& name,
                    std::function<void(const LevelData*)> onLoaded) {
    bundles.LoadText("levels", name, "", [name, onLoaded](const ResultOf<const std::string*>& text) {
        LevelData data;
        const bool isRead = text.Success() && TryParseLevelData(*text.Data, data);
        if (!isRead) Debugger::LogError("Failed to load a level asset", name);
        onLoaded(isRead ? &data : nullptr);
    });
}

}  // namespace vantrel

#include "game/level/progress/level_assets.h"

#include "framework/core/debugger.h"

namespace vantrel {

void LoadLevelAsset(AssetBundlesService& bundles, const std::string& name,
                    std::function<void(const LevelData*)> onLoaded) {
    (void)isContentRecord<LevelData>;
    const auto data = std::make_shared<LevelData>();
    bundles.LoadText(
        "levels", name, "",
        [data](const std::string& text, std::string*) { return TryParseLevelData(text, *data); },
        [data, name, onLoaded](const Result& result) {
            if (result.Failed()) Debugger::LogError("Failed to load a level asset", name);
            onLoaded(result.Success() ? data.get() : nullptr);
        });
}

}  // namespace vantrel

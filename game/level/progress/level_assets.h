#pragma once

#include <functional>
#include <string>

#include "framework/content/asset_bundles_service.h"
#include "game/level/levels/level_data.h"

namespace vantrel {

/// Reads a level out of the content. Calls back with none, and a line in the log, for one that is missing or
/// broken.
void LoadLevelAsset(AssetBundlesService& bundles, const std::string& name,
                    std::function<void(const LevelData*)> onLoaded);

}  // namespace vantrel

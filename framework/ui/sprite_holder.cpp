/*
 * Asks the asset source for a name; on a miss it logs the name and asks for a fixed icon, which
 * may be null too.
 */
#include "framework/ui/sprite_holder.h"

#include <string>

#include "engine/bundles/asset_source.h"
#include "framework/core/debugger.h"

namespace vantrel {

const Sprite* GetSprite(AssetSource& assets, std::string_view spriteName) {
    if (spriteName.empty()) return nullptr;
    if (const Sprite* sprite = assets.FindSprite(spriteName)) return sprite;
    Debugger::LogError("Failed to find " + std::string(spriteName));
    return assets.FindSprite("icon_gift");
}

}  // namespace vantrel

#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/records/color.h"
#include "framework/core/config.h"

namespace vantrel {

/// How a chest looks, in sprites. The big ones are for the popup in which it opens.
struct ChestSkinData {
    std::string SkinName;  ///< by which the server asks for it
    std::string IconClosed = "icon_chest", IconOpened = "icon_chest_open";
    std::string BigIconClosed = "icon_chest", BigIconOpened = "icon_chest_open";
    float ScaleFactor = 1;                      ///< of the small ones
    Color GlowColor{1.0f, 0.9f, 0.54f, 0.44f};  ///< of the rays when it opens
};
BOOST_DESCRIBE_STRUCT(ChestSkinData, (),
                      (SkinName, IconClosed, IconOpened, BigIconClosed, BigIconOpened, ScaleFactor,
                       GlowColor))

struct ChestItemConfig : BaseFeatureConfig {
    std::vector<ChestSkinData> _chestSkinDatas;

    /// The look of that name, none for a name that nobody has.
    const ChestSkinData* GetChestSkinData(std::string_view skinName) const;
};
BOOST_DESCRIBE_STRUCT(ChestItemConfig, (BaseFeatureConfig), (_chestSkinDatas))

/// The feature that has the configuration of chests.
class IChestSkins {
public:
    virtual ~IChestSkins() = default;
    virtual const ChestItemConfig* ChestConfig() const = 0;
};

/// The look of that name for views: the usual one for any that is not configured.
ChestSkinData ChestSkinOf(std::string_view skinName);

}  // namespace vantrel

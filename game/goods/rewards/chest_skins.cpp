#include "game/goods/rewards/chest_skins.h"

#include <algorithm>

#include "framework/core/feature_resolver.h"
#include "framework/core/running_services.h"

namespace vantrel {

const ChestSkinData* ChestItemConfig::GetChestSkinData(std::string_view skinName) const {
    const auto skin = std::ranges::find(_chestSkinDatas, skinName, &ChestSkinData::SkinName);
    return skin == _chestSkinDatas.end() ? nullptr : &*skin;
}

ChestSkinData ChestSkinOf(std::string_view skinName) {
    const auto* features = RunningServices::Find<FeatureResolver>();
    if (!features) return {};
    for (const IChestSkins* skins : features->All<IChestSkins>()) {
        const ChestItemConfig* config = skins->ChestConfig();
        if (const ChestSkinData* skin = config ? config->GetChestSkinData(skinName) : nullptr) return *skin;
    }
    return {};
}

}  // namespace vantrel

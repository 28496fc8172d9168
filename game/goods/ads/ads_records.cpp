#include "game/goods/ads/ads_records.h"

#include <algorithm>

namespace vantrel {

bool SpecificLevels::CanPlayAd(int level) const {
    if (level < from || (to != -1 && level > to)) return false;
    const int64_t after = int64_t{level} - from;
    return frequency == 0 ? after == 0 : after % frequency == 0;
}

bool InterstitialLevelPlacements::CanPlayAd(int level, bool isHardLevel) const {
    if (specificLevels.empty()) return isHardLevel ? hardLevel : regularLevel;
    return std::ranges::any_of(specificLevels,
                               [&](const SpecificLevels& levels) { return levels.CanPlayAd(level); });
}

}  // namespace vantrel

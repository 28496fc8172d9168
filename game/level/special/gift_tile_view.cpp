#include "game/level/special/gift_tile_view.h"

#include "game/level/special/gift_records.h"

namespace vantrel {

Items GiftTileView::GenerateReward(Random& random) const {
    if (_rewards.empty()) return {};
    const GiftReward* drawn = DrawByWeight(_rewards, &GiftReward::Chance, random);
    return (drawn ? *drawn : _rewards.front()).Items;
}

}  // namespace vantrel

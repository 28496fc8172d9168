#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "game/ground/items/items.h"

namespace vantrel {

class Random;

struct GiftReward {
    float Chance = 1;  ///< a weight
    vantrel::Items Items;
};
BOOST_DESCRIBE_STRUCT(GiftReward, (), (Chance, Items))

/// The gift on its tile, with what is in it when the server names nothing.
class GiftTileView : public Component {
public:
    float _jumpMoveDuration = 0.8f, _jumpHeight = 2;  ///< of its leap to the middle when it is won

    Items GenerateReward(Random& random) const;

private:
    std::vector<GiftReward> _rewards;

    BOOST_DESCRIBE_CLASS(GiftTileView, (Component), (_jumpMoveDuration, _jumpHeight), (), (_rewards))
};

}  // namespace vantrel

#pragma once

#include "engine/scene/component.h"

namespace vantrel {

/// The bomb on a tile.
class TickingBombTileEffect : public Component {
public:
    int _urgencyAnimationFromValue = 3;  ///< moves that are left when it begins to tick loudly

    BOOST_DESCRIBE_CLASS(TickingBombTileEffect, (Component), (_urgencyAnimationFromValue), (), ())
};

}  // namespace vantrel

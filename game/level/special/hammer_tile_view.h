#pragma once

#include "engine/scene/component.h"

namespace vantrel {

/// The tool of a tile, a hammer or a mallet, and how it flies to where it strikes.
class HammerTileView : public Component {
public:
    float _moveDelay = 0;
    float _moveTime = 0.45f;
    float _curveMove = 1.6f;              ///< how high it leaps on its way
    float _hitDelay = 0.16f;              ///< to swing, once it is there
    float _disableAtTargetDelay = 0.25f;  ///< until it has gone, after the stroke

    BOOST_DESCRIBE_CLASS(HammerTileView, (Component),
                         (_moveDelay, _moveTime, _curveMove, _hitDelay, _disableAtTargetDelay), (), ())
};

}  // namespace vantrel

#pragma once

#include "engine/animation/ease.h"
#include "engine/scene/component.h"

namespace vantrel {

/// How a frog jumps to turn, and how it wriggles when it is touched in its sleep.
class JumpingTileView : public Component {
public:
    float _singleMoveTime = 0.4f;
    float _singleJumpHeight = 0.5f;
    Ease _singleEasing = Ease::Linear;
    float _wiggleDuration = 0.4f, _wiggleStrength = 0.08f;

    BOOST_DESCRIBE_CLASS(JumpingTileView, (Component),
                         (_singleMoveTime, _singleJumpHeight, _singleEasing, _wiggleDuration,
                          _wiggleStrength),
                         (), ())
};

}  // namespace vantrel

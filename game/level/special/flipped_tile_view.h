#pragma once

#include "engine/animation/ease.h"
#include "engine/scene/component.h"

namespace vantrel {

/// The back of a tile that lies face down, and how it turns over: in its place, or off a pile.
class FlippedTileView : public Component {
public:
    struct Turn {
        float moveTime, jumpHeight;
        Ease easing, turnEasing;
    };
    Turn Single() const { return {_singleMoveTime, _singleJumpHeight, _singleEasing, _turnEasing}; }
    Turn Stacked() const { return {_stackedMoveTime, _stackedJumpHeight, _stackedEasing, _turnEasing}; }

private:
    float _singleMoveTime = 0.4f, _singleJumpHeight = 0.5f;
    Ease _singleEasing = Ease::Linear;
    float _stackedMoveTime = 0.4f, _stackedJumpHeight = 1;
    Ease _stackedEasing = Ease::Linear;
    Ease _turnEasing = Ease::InOutSine;  ///< of the turn itself; half-way it is seen from its edge

    BOOST_DESCRIBE_CLASS(FlippedTileView, (Component), (), (),
                         (_singleMoveTime, _singleJumpHeight, _singleEasing, _stackedMoveTime,
                          _stackedJumpHeight, _stackedEasing, _turnEasing))
};

}  // namespace vantrel

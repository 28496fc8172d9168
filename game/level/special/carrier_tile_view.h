#pragma once

#include "engine/animation/ease.h"
#include "engine/scene/component.h"

namespace vantrel {

/// How a belt or an escalator moves the tiles that it carries, and leaves after the last one.
class CarrierTileView : public Component {
public:
    float _moveTime = 0.4f;
    Ease _moveEasing = Ease::InOutSine;
    float _settleTime = 0.35f;  ///< of those on an escalator that move up after one that was taken
    float _frameDestroyTime = 0.5f;
    Ease _frameDestroyEasing = Ease::InBack;

    BOOST_DESCRIBE_CLASS(CarrierTileView, (Component),
                         (_moveTime, _moveEasing, _settleTime, _frameDestroyTime, _frameDestroyEasing), (),
                         ())
};

/// An escalator's shaft and its cog.
class EscalatorTileView : public CarrierTileView {
public:
    // Where the upper tile slides out, and where it comes in again, both from its place.
    Vec2 _animationTopPosition{0, 1.42f}, _animationBottomPosition{0, -1.42f};
    Ease _cogEasing = Ease::OutQuad;
    float _cogDestroyTime = 1, _cogDestroyHeight = 12;  ///< it flies off the board, up to this height
    Ease _cogDestroyEasing = Ease::InBack;

    BOOST_DESCRIBE_CLASS(EscalatorTileView, (CarrierTileView),
                         (_animationTopPosition, _animationBottomPosition, _cogEasing, _cogDestroyTime,
                          _cogDestroyHeight, _cogDestroyEasing),
                         (), ())
};

}  // namespace vantrel

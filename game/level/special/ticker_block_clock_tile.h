#pragma once

#include "engine/animation/ease.h"
#include "engine/scene/component.h"

namespace vantrel {

/// A lantern, and how fireflies come to it.
class TickerBlockClockTile : public Component {
public:
    float _fxFlyDuration = 0.25f;
    float _fxFlyPower = 1;  ///< how high they rise on their way
    Ease _fxFlyEase = Ease::OutQuad;

    BOOST_DESCRIBE_CLASS(TickerBlockClockTile, (Component), (_fxFlyDuration, _fxFlyPower, _fxFlyEase), (), ())
};

}  // namespace vantrel

#pragma once

#include "engine/animation/ease.h"
#include "engine/scene/component.h"

namespace vantrel {

/// How a bag throws its tiles: one after the other, and each grows on its way.
class GoodyBagTileView : public Component {
public:
    float _jumpDuration = 0.75f, _jumpHeight = 2;
    Ease _easing = Ease::OutQuad;
    float _delay = 0.07f;  ///< from one tile to the next
    float _startScale = 0.4f;

    BOOST_DESCRIBE_CLASS(GoodyBagTileView, (Component),
                         (_jumpDuration, _jumpHeight, _easing, _delay, _startScale), (), ())
};

}  // namespace vantrel

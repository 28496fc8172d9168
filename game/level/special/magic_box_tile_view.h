#pragma once

#include "engine/animation/ease.h"
#include "engine/scene/component.h"

namespace vantrel {

/// How a magic box lets out its next tile.
class MagicBoxTileView : public Component {
public:
    float _moveDuration = 0.75f;
    Ease _easing = Ease::OutCubic;

    BOOST_DESCRIBE_CLASS(MagicBoxTileView, (Component), (_moveDuration, _easing), (), ())
};

}  // namespace vantrel

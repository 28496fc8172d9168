#pragma once

#include "engine/animation/animator.h"

namespace vantrel {

/// How a switching tile takes its next icon.
class SwitchingTileView : public Component {
public:
    Ref<Animator> _fxVortex;    ///< whirls as the icons change
    float _switchTime = 0.22f;  ///< in seconds, until the one before has gone

    BOOST_DESCRIBE_CLASS(SwitchingTileView, (Component), (_fxVortex, _switchTime), (), ())
};

}  // namespace vantrel

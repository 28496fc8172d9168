#pragma once

#include "engine/scene/component.h"

namespace vantrel {

/// How a switching tile takes its next icon.
class SwitchingTileView : public Component {
public:
    float _switchTime = 0.22f;  ///< in seconds, until the one before has gone

    BOOST_DESCRIBE_CLASS(SwitchingTileView, (Component), (_switchTime), (), ())
};

}  // namespace vantrel

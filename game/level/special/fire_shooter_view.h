#pragma once

#include "engine/animation/ease.h"
#include "engine/scene/component.h"

namespace vantrel {

/// The dragon that melts the ice, and how its balls of fire fly.
class FireShooterView : public Component {
public:
    float _shootTime = 0.4f;   ///< of a ball's flight
    float _shootDelay = 0.5f;  ///< from one ball to the next
    Ease _shootEasing = Ease::InQuad;

    BOOST_DESCRIBE_CLASS(FireShooterView, (Component), (_shootTime, _shootDelay, _shootEasing), (), ())
};

}  // namespace vantrel

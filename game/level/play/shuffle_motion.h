#pragma once

#include "engine/animation/ease.h"
#include "engine/base/math.h"

namespace vantrel {

class Random;

enum class ShuffleSpinDirection { Clockwise = 0, CounterClockwise = 1 };
BOOST_DESCRIBE_ENUM(ShuffleSpinDirection, Clockwise, CounterClockwise)

/// How tiles whirl while they are shuffled: first out to a circle of their own, then in to their new places.
struct ShuffleAnimationConfig {
    float _powerupDelay = 0.5f;            ///< first the effect is seen
    float _minSpeed = 1, _maxSpeed = 2;    ///< half turns for each spin
    float _minRadius = 2, _maxRadius = 4;  ///< of the circles
    float _moveTime = 0.75f, _lastSpinMoveTile = 1;
    int _spinsCount = 3;  ///< the last one leads down
    ShuffleSpinDirection _spinDirection = ShuffleSpinDirection::Clockwise;
    Ease _startAnimationCurve = Ease::InOutQuad, _endAnimationCurve = Ease::InOutCubic;
};
BOOST_DESCRIBE_STRUCT(ShuffleAnimationConfig, (),
                      (_powerupDelay, _minSpeed, _maxSpeed, _minRadius, _maxRadius, _moveTime,
                       _lastSpinMoveTile, _spinsCount, _spinDirection, _startAnimationCurve,
                       _endAnimationCurve))

/// The way of one tile around the middle of the board.
struct RadialMovementData {
    Vec2 normalizedPosition;  ///< where it begins, seen from the middle
    float targetAngle;        ///< clockwise, in radians
    float startRadius, targetRadius;

    /// The place after so many spins. The circle is reached with the first one.
    Vec2 At(float spins) const;
};

RadialMovementData FlyOut(Vec2 from, const ShuffleAnimationConfig& config, Random& random);
/// The way of a tile in one spin, which goes around at least twice.
RadialMovementData FlyIn(Vec2 from, Vec2 to, ShuffleSpinDirection direction);

}  // namespace vantrel

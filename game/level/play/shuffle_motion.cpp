#include "game/level/play/shuffle_motion.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/base/random.h"

namespace vantrel {

namespace {

constexpr float HalfTurn = std::numbers::pi_v<float>;

/// The way out from the middle; none from the middle itself.
Vec2 DirectionOf(Vec2 place) {
    const float distance = std::hypot(place.x, place.y);
    return distance > 1e-5f ? place / distance : Vec2{};
}

}  // namespace

Vec2 RadialMovementData::At(float spins) const {
    const float radius = Lerp(startRadius, targetRadius, std::clamp(spins, 0.0f, 1.0f)),
                angle = targetAngle * spins, cosine = std::cos(angle), sine = std::sin(angle);
    const auto [x, y] = normalizedPosition;
    return Vec2{cosine * x + sine * y, cosine * y - sine * x} * radius;
}

RadialMovementData FlyOut(Vec2 from, const ShuffleAnimationConfig& config, Random& random) {
    Vec2 direction = DirectionOf(from);
    while (direction == Vec2{}) direction = DirectionOf(random.InUnitCircle());
    const float side = config._spinDirection == ShuffleSpinDirection::Clockwise ? 1.0f : -1.0f;
    return {.normalizedPosition = direction,
            .targetAngle = random.Range(config._minSpeed, config._maxSpeed) * HalfTurn * side,
            .startRadius = std::hypot(from.x, from.y),
            .targetRadius = random.Range(config._minRadius, config._maxRadius)};
}

RadialMovementData FlyIn(Vec2 from, Vec2 to, ShuffleSpinDirection direction) {
    constexpr float turn = 2 * HalfTurn;
    const float side = direction == ShuffleSpinDirection::Clockwise ? 1.0f : -1.0f;
    float way = (std::atan2(from.y, from.x) - std::atan2(to.y, to.x)) * side;
    if (way < 0) way += turn;
    return {.normalizedPosition = DirectionOf(from),
            .targetAngle = (way + 2 * turn) * side,
            .startRadius = std::hypot(from.x, from.y),
            .targetRadius = std::hypot(to.x, to.y)};
}

}  // namespace vantrel

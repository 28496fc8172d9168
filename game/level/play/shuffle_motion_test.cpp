#include "game/level/play/shuffle_motion.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "engine/base/random.h"

namespace vantrel {
namespace {

constexpr float Turn = 2 * std::numbers::pi_v<float>;

TEST(ShuffleMotion, EndsWhereTheTileBelongsAfterTwoTurns) {
    const Vec2 places[] = {{2, 0}, {0, 3}, {-1, -1}, {1.5f, -4}, {0, 0}};
    for (const auto direction : {ShuffleSpinDirection::Clockwise, ShuffleSpinDirection::CounterClockwise}) {
        for (const Vec2 from : {Vec2{3, 0}, Vec2{-2, 1}, Vec2{0, -3}}) {
            for (const Vec2 to : places) {
                const RadialMovementData way = FlyIn(from, to, direction);
                const Vec2 start = way.At(0), end = way.At(1);
                EXPECT_NEAR(start.x, from.x, 1e-4);
                EXPECT_NEAR(start.y, from.y, 1e-4);
                EXPECT_NEAR(end.x, to.x, 1e-4);
                EXPECT_NEAR(end.y, to.y, 1e-4);
                const bool isClockwise = direction == ShuffleSpinDirection::Clockwise;
                EXPECT_GE(isClockwise ? way.targetAngle : -way.targetAngle, 2 * Turn);
            }
        }
    }
}

TEST(ShuffleMotion, LeadsOutToACircleOfItsOwn) {
    ShuffleAnimationConfig config;
    Random random(1);
    for (const Vec2 from : {Vec2{1, 2}, Vec2{}}) {
        const RadialMovementData way = FlyOut(from, config, random);
        EXPECT_NEAR(way.At(0).x, from.x, 1e-4);
        for (const float spins : {1.0f, 2.0f}) {
            const Vec2 place = way.At(spins);
            const float radius = std::hypot(place.x, place.y);
            EXPECT_TRUE(radius >= config._minRadius - 1e-4f && radius <= config._maxRadius + 1e-4f) << radius;
        }
        EXPECT_TRUE(way.targetAngle * 2 >= Turn && way.targetAngle * 2 <= 2 * Turn) << "one to two turns";
    }
    config._spinDirection = ShuffleSpinDirection::CounterClockwise;
    EXPECT_LT(FlyOut({1, 0}, config, random).targetAngle, 0);
}

}  // namespace
}  // namespace vantrel

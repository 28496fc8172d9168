/*
 * Computes how far a motion has come: Apply by a fixed formula for each ease, Curve::At by a
 * smooth line through given points. Both depend on nothing but their input and the curve's points,
 * so a tween can ask for any moment in any order.
 */
#include "engine/animation/ease.h"

#include <cmath>

namespace vantrel {

// Input outside 0 to 1 comes back as it is, not clamped.
float Apply(Ease ease, float t) {
    constexpr float HalfTurn = 3.14159265f, Beyond = 1.70158f;
    if (t <= 0 || t >= 1) return t;  // exact ends, whatever the formulas round to
    const float rest = 1 - t;
    // Plays the In form at half size, then the same turned round. For InOutQuad, 0.25 gives 0.5 *
    // 0.5 / 2 = 0.125 and 0.75 gives 1 - 0.125 = 0.875.
    const auto inOut = [t](auto in) { return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2; };
    // Needs its own exact ends: at 1 the formula gives about 1.0005, and InOutElastic asks for 0
    // in its middle.
    const auto elasticOut = [](float x) {
        return x <= 0   ? 0
               : x >= 1 ? 1
                        : std::exp2(-10 * x) * std::sin((x * 10 - 0.75f) * 2 * HalfTurn / 3) + 1;
    };
    switch (ease) {
        case Ease::Linear:
            return t;
        case Ease::InQuad:
            return t * t;
        case Ease::OutQuad:
            return 1 - rest * rest;
        case Ease::InOutQuad:
            return inOut([](float x) { return x * x; });
        case Ease::InSine:
            return 1 - std::cos(t * HalfTurn / 2);
        case Ease::OutSine:
            return std::sin(t * HalfTurn / 2);
        case Ease::InOutSine:
            return (1 - std::cos(t * HalfTurn)) / 2;
        case Ease::InCubic:
            return t * t * t;
        case Ease::OutCubic:
            return 1 - rest * rest * rest;
        case Ease::InOutCubic:
            return inOut([](float x) { return x * x * x; });
        case Ease::InQuart:
            return t * t * t * t;
        case Ease::OutQuart:
            return 1 - rest * rest * rest * rest;
        case Ease::OutQuint:
            return 1 - rest * rest * rest * rest * rest;
        case Ease::OutCirc:
            return std::sqrt(std::max(1 - rest * rest, 0.0f));
        case Ease::InBack:
            return (Beyond + 1) * t * t * t - Beyond * t * t;
        case Ease::OutBack:
            return 1 - (Beyond + 1) * rest * rest * rest + Beyond * rest * rest;
        case Ease::OutElastic:
            return elasticOut(t);
        case Ease::InOutElastic:
            return inOut([&](float x) { return 1 - elasticOut(1 - x); });
        case Ease::OutBounce: {
            constexpr float Strength = 7.5625f;
            // The first piece whose end lies after t counts, so they must stay in order. At 0.5 it
            // is the second: 7.5625 * (0.5 - 0.5455)² + 0.75, about 0.766.
            for (const auto& [until, center, floor] :
                 {Vec3{1 / 2.75f, 0, 0}, Vec3{2 / 2.75f, 1.5f / 2.75f, 0.75f},
                  Vec3{2.5f / 2.75f, 2.25f / 2.75f, 0.9375f}}) {
                if (t < until) return Strength * (t - center) * (t - center) + floor;
            }
            return Strength * (t - 2.625f / 2.75f) * (t - 2.625f / 2.75f) + 0.984375f;
        }
    }
    return t;
}

// The points must be sorted by time. The search then stops at the latest at the last one, and
// always between two different times, so `length` is above 0 even if points share a time.
float Curve::At(float time) const {
    if (_keys.empty()) return time;
    if (time <= _keys.front().x) return _keys.front().y;
    if (time >= _keys.back().x) return _keys.back().y;
    size_t next = 1;
    while (_keys[next].x < time) ++next;
    // The slope at a point is that between its neighbours.
    const auto slope = [this](size_t i) {
        const Vec2 before = _keys[i == 0 ? 0 : i - 1], after = _keys[i + 1 == _keys.size() ? i : i + 1];
        return after.x > before.x ? (after.y - before.y) / (after.x - before.x) : 0;
    };
    const Vec2 a = _keys[next - 1], b = _keys[next];
    const float length = b.x - a.x, t = (time - a.x) / length, t2 = t * t, t3 = t2 * t;
    // Slopes are per second but t runs from 0 to 1, hence the factor `length`. Through (0, 0), (1,
    // 1), (2, 0), time 0.5 gives 0.125 + 0.5 = 0.625.
    return (2 * t3 - 3 * t2 + 1) * a.y + (t3 - 2 * t2 + t) * length * slope(next - 1) +
           (3 * t2 - 2 * t3) * b.y + (t3 - t2) * length * slope(next);
}

}  // namespace vantrel

#pragma once

#include <cstdint>
#include <vector>

#include <boost/describe/enum.hpp>

#include "engine/base/math.h"
#include "engine/records/type_of.h"

namespace vantrel {

/// How a motion spreads over its time. In starts slowly, Out ends slowly, Back goes a little beyond.
enum class Ease : uint8_t {
    Linear,
    InQuad,
    OutQuad,
    InOutQuad,
    InSine,
    OutSine,
    InOutSine,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    OutQuint,
    OutCirc,
    InBack,
    OutBack,
    OutElastic,
    InOutElastic,
    OutBounce
};
BOOST_DESCRIBE_ENUM(Ease, Linear, InQuad, OutQuad, InOutQuad, InSine, OutSine, InOutSine, InCubic, OutCubic,
                    InOutCubic, InQuart, OutQuart, OutQuint, OutCirc, InBack, OutBack, OutElastic,
                    InOutElastic, OutBounce)

/// How far a motion has come after this part of its time, both from 0 to 1; some eases leave that range on
/// the way.
float Apply(Ease ease, float time);

/// A Catmull-Rom spline through points. In view files a list of [time, value].
class Curve {
public:
    Curve() = default;
    explicit Curve(std::vector<Vec2> keys) : _keys(std::move(keys)) {}

    bool IsEmpty() const { return _keys.empty(); }
    /// The curve's height at this time. Before the first and after the last point it stays level.
    float At(float time) const;

private:
    std::vector<Vec2> _keys;

    BOOST_DESCRIBE_CLASS(Curve, (), (), (), (_keys))
};

}  // namespace vantrel

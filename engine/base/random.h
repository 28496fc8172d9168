#pragma once

#include <array>
#include <cstdint>

#include "engine/base/math.h"

namespace vantrel {

/// The one source of chance. Equal seeds give equal games, on every machine.
class Random {
public:
    using State = std::array<uint64_t, 4>;

    explicit Random(uint64_t seed = 1) { Seed(seed); }

    void Seed(uint64_t seed);
    State Save() const { return _state; }
    void Restore(const State& state) { _state = state; }

    uint64_t Next();
    /// A whole number from `from` up to, but not including, `to`; `from` when there is none between.
    int Range(int from, int to);
    /// A number between the two, both included.
    float Range(float from, float to);
    double Unit();
    Vec2 InUnitCircle();

    // What the standard algorithms ask of a generator.
    using result_type = uint64_t;
    static constexpr uint64_t min() { return 0; }
    static constexpr uint64_t max() { return UINT64_MAX; }
    uint64_t operator()() { return Next(); }

private:
    State _state{};
};

}  // namespace vantrel

#pragma once

#include <array>
#include <cstdint>
#include <iterator>
#include <utility>

#include "engine/base/math.h"

namespace vantrel {

/// The one source of chance. Equal seeds give equal games, on every machine.
class Random {
public:
    explicit Random(uint64_t seed = 1) { Seed(seed); }

    void Seed(uint64_t seed);

    uint64_t Next();
    /// A whole number from `from` up to, but not including, `to`; `from` when there is none between.
    int Range(int from, int to);
    /// A number between the two, both included.
    float Range(float from, float to);
    double Unit();
    Vec2 InUnitCircle();

    /// One element of the list, each equally likely. There must be one.
    auto& GetRandom(auto& list) { return list[Index(std::size(list))]; }
    /// Puts the list into any order, all equally likely. The standard library's shuffle may give another one
    /// on the next machine.
    void Shuffle(auto& list) {
        for (size_t i = std::size(list); i > 1; --i) std::swap(list[i - 1], list[Index(i)]);
    }
    /// Shuffles so that nothing stays where it was (a derangement), and a player sees everything move.
    void ChangePlaces(auto& list) {
        for (size_t i = std::size(list); i-- > 1;) std::swap(list[i], list[Index(i)]);
    }

private:
    size_t Index(size_t count) { return static_cast<size_t>(Range(0, static_cast<int>(count))); }

    std::array<uint64_t, 4> _state{};
};

}  // namespace vantrel

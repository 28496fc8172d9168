/*
 * Draws whole numbers, fractions and points from `Next`, which moves four words of state on. One
 * more or one fewer draw therefore changes all results after it.
 */
#include "engine/base/random.h"

#include <bit>

namespace vantrel {

// xoshiro256**, seeded through splitmix64.

void Random::Seed(uint64_t seed) {
    // The mixing also spreads a seed of 0, since a state of four zeros would give zeros forever.
    for (uint64_t& word : _state) {
        seed += 0x9E3779B97F4A7C15;
        uint64_t z = seed;
        z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
        z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
        word = z ^ (z >> 31);
    }
}

uint64_t Random::Next() {
    const uint64_t result = std::rotl(_state[1] * 5, 7) * 9;
    const uint64_t t = _state[1] << 17;
    _state[2] ^= _state[0];
    _state[3] ^= _state[1];
    _state[1] ^= _state[2];
    _state[0] ^= _state[3];
    _state[2] ^= t;
    _state[3] = std::rotl(_state[3], 45);
    return result;
}

int Random::Range(int from, int to) {
    if (to <= from) return from;
    // Widened before subtracting, as the distance between two ints may not fit into an int.
    const uint64_t span = static_cast<uint64_t>(static_cast<int64_t>(to) - from);
    // The high 32 bits times the span: no division, and a bias below one in 2^32 / span.
    return static_cast<int>(from + static_cast<int64_t>(((Next() >> 32) * span) >> 32));
}

float Random::Range(float from, float to) {
    // The top 24 bits over their largest value, so that both 0 and 1 can come out.
    return Lerp(from, to, static_cast<float>((Next() >> 40) / 16777215.0));
}

// 53 bits, as many as a double holds exactly: from 0 up to, but not including, 1.
double Random::Unit() { return static_cast<double>(Next() >> 11) * 0x1.0p-53; }

Vec2 Random::InUnitCircle() {
    // Points in the square's corners are thrown away and drawn again, which keeps the density even
    // but makes the number of draws vary.
    for (;;) {
        const Vec2 p{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
        if (p.x * p.x + p.y * p.y <= 1) return p;
    }
}

}  // namespace vantrel

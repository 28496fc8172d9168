/*
 * Small value types for flat geometry and colour, with arithmetic that mostly works at compile
 * time. The vectors carry the rest: Box is two corners, and Affine is two axes and an origin.
 * `Affine::Of` builds a placement, the product chains placements from outer to inner, and
 * `Inverse` leads back.
 */
#pragma once

#include <cmath>
#include <cstdint>

#include <boost/describe/class.hpp>

namespace vantrel {

struct Vec2 {
    float x = 0, y = 0;

    friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    // Component by component, as for a scale along both axes; it is not the dot product.
    friend constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
    friend constexpr Vec2 operator*(Vec2 a, float s) { return {a.x * s, a.y * s}; }
    friend constexpr Vec2 operator/(Vec2 a, float s) { return {a.x / s, a.y / s}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    constexpr Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    constexpr bool operator==(const Vec2&) const = default;
    float Length() const { return std::sqrt(x * x + y * y); }
};
// A new field has to be listed here as well, or code that goes by the description will not see it.
BOOST_DESCRIBE_STRUCT(Vec2, (), (x, y))

/// A place in the scene. Everything is flat: z only decides what lies in front (the smaller z).
struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    // Not explicit, so a Vec2 passes wherever a Vec3 is expected, with z = 0.
    constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    friend constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Vec3 operator*(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
    friend constexpr Vec3 operator*(Vec3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
    constexpr Vec3& operator+=(Vec3 b) { return *this = *this + b; }
    constexpr bool operator==(const Vec3&) const = default;
    constexpr Vec2 XY() const { return {x, y}; }
    // Counts z as well: (3, 4, 12) is 13 long, but 5 long in the plane, by way of `XY()`.
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
};
BOOST_DESCRIBE_STRUCT(Vec3, (), (x, y, z))

struct Vec2i {
    int32_t x = 0, y = 0;

    friend constexpr Vec2i operator+(Vec2i a, Vec2i b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vec2i operator-(Vec2i a, Vec2i b) { return {a.x - b.x, a.y - b.y}; }
    constexpr bool operator==(const Vec2i&) const = default;
};
BOOST_DESCRIBE_STRUCT(Vec2i, (), (x, y))

/// An upright rectangle between two corners.
struct Box {
    // `min` must not exceed `max` on either axis; with swapped corners `Contains` is false for all
    // points.
    Vec2 min, max;

    constexpr Vec2 Size() const { return max - min; }
    constexpr Vec2 Center() const { return (min + max) * 0.5f; }
    // The edges belong to the box, so two boxes side by side both contain a point on their common
    // edge.
    constexpr bool Contains(Vec2 p) const {
        return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y;
    }
    // Touching is not enough: 0 to 1 and 1 to 2 do not overlap, since 1 < 1 is false.
    constexpr bool Overlaps(const Box& o) const {
        return min.x < o.max.x && o.min.x < max.x && min.y < o.max.y && o.min.y < max.y;
    }
    constexpr bool operator==(const Box&) const = default;
};

/// Straight (not premultiplied) colour; 1 is full. In text: "#RRGGBB" or "#RRGGBBAA".
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    // Tints one colour with another. White changes nothing, and alpha is multiplied too: 0.5 times
    // 0.5 gives 0.25.
    friend constexpr Color operator*(Color c, Color d) {
        return {c.r * d.r, c.g * d.g, c.b * d.b, c.a * d.a};
    }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    constexpr bool operator==(const Color&) const = default;
};

// `t` is not limited to 0 to 1: from 10 to 20, a `t` of 1.5 gives 25.
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }
constexpr Color Lerp(Color a, Color b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

/// How an object's own space lies in another one: scale and rotation (two axes), then a shift.
struct Affine {
    Vec2 xAxis{1, 0}, yAxis{0, 1}, origin;

    static Affine Of(Vec2 position, float degrees, Vec2 scale) {
        // Without a turn the zeros stay exact, and sine and cosine are spared.
        if (degrees == 0) return {{scale.x, 0}, {0, scale.y}, position};
        const float angle = degrees * 0.017453292519943295f, c = std::cos(angle), s = std::sin(angle);
        // Scale comes first, then the turn. With 90 degrees and scale (2, 1), the point (1, 0)
        // lands at about (0, 2) from `position`.
        return {{c * scale.x, s * scale.x}, {-s * scale.y, c * scale.y}, position};
    }
    constexpr Vec2 Point(Vec2 p) const { return xAxis * p.x + yAxis * p.y + origin; }
    // Leaves out the origin, as suits offsets and axes, which have no place of their own.
    constexpr Vec2 Direction(Vec2 d) const { return xAxis * d.x + yAxis * d.y; }
    /// First `inner`, then this one.
    constexpr Affine operator*(const Affine& inner) const {
        // The order matters: a shift by 10 times a scale of 2 takes x = 1 to 12, the other way
        // round to 22.
        return {Direction(inner.xAxis), Direction(inner.yAxis), Point(inner.origin)};
    }
    /// A flattened axis has no way back: it maps to 0 instead of infinity.
    constexpr Affine Inverse() const {
        const float det = xAxis.x * yAxis.y - xAxis.y * yAxis.x;
        if (det == 0) {
            const auto inverse = [](float s) { return s == 0 ? 0.0f : 1 / s; };
            // Scale (2, 0) with origin (6, 5) gives the axes (0.5, 0) and (0, 0) and the origin
            // (-3, 0).
            const Affine flat{{inverse(xAxis.x), 0}, {0, inverse(yAxis.y)}, {}};
            return {flat.xAxis, flat.yAxis, -flat.Direction(origin)};
        }
        const Affine turn{{yAxis.y / det, -xAxis.y / det}, {-yAxis.x / det, xAxis.x / det}, {}};
        // Going back means taking off the origin first, then undoing the axes, hence the negated
        // direction. Scale 2 with origin (6, 4) gives scale 0.5 with origin (-3, -2).
        return {turn.xAxis, turn.yAxis, -turn.Direction(origin)};
    }
    constexpr bool operator==(const Affine&) const = default;
};

}  // namespace vantrel

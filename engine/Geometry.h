#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

// Simple types for points, areas, colours and transforms. Lengths are design units, x to the right, y up; angles are
// degrees, clockwise.
namespace engine {

struct Vec2 {
    double x = 0, y = 0;

    friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vec2 operator*(Vec2 a, double k) { return {a.x * k, a.y * k}; }
    constexpr Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    constexpr Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    friend constexpr bool operator==(Vec2, Vec2) = default;
    double length() const { return std::hypot(x, y); }
};

struct Size {
    double width = 0, height = 0;
    friend constexpr bool operator==(Size, Size) = default;
};

struct Rect {
    double x = 0, y = 0, width = 0, height = 0;

    constexpr double right() const { return x + width; }
    constexpr double top() const { return y + height; }
    // Edges count as inside.
    constexpr bool contains(Vec2 p) const { return p.x >= x && p.x <= right() && p.y >= y && p.y <= top(); }
    constexpr bool intersects(const Rect& o) const {
        return x <= o.right() && o.x <= right() && y <= o.top() && o.y <= top();
    }
    friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

struct Color {
    std::uint8_t r = 255, g = 255, b = 255, a = 255;
    friend constexpr bool operator==(Color, Color) = default;
};

// A transform, with position, rotation, scale and skew in one: (x, y) becomes (a·x + c·y + tx, b·x + d·y + ty).
struct Affine {
    double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    constexpr Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    // The product applies `inner` first, then `outer`.
    friend constexpr Affine operator*(const Affine& outer, const Affine& inner) {
        return {outer.a * inner.a + outer.c * inner.b,
                outer.b * inner.a + outer.d * inner.b,
                outer.a * inner.c + outer.c * inner.d,
                outer.b * inner.c + outer.d * inner.d,
                outer.a * inner.tx + outer.c * inner.ty + outer.tx,
                outer.b * inner.tx + outer.d * inner.ty + outer.ty};
    }
    constexpr double determinant() const { return a * d - b * c; }
    // A transform that flattens everything (scale 0) has no inverse. The result then maps every point to a place far
    // outside the screen.
    constexpr Affine inverse() const {
        const double det = determinant();
        if (det == 0) return {0, 0, 0, 0, 1e9, 1e9};
        return {d / det, -b / det, -c / det, a / det, (c * ty - d * tx) / det, (b * tx - a * ty) / det};
    }
    // Returns the upright rectangle around the transformed `r`.
    constexpr Rect apply(const Rect& r) const {
        const Vec2 p[] = {apply(Vec2{r.x, r.y}), apply(Vec2{r.right(), r.y}), apply(Vec2{r.x, r.top()}),
                          apply(Vec2{r.right(), r.top()})};
        const auto [x0, x1] = std::minmax({p[0].x, p[1].x, p[2].x, p[3].x});
        const auto [y0, y1] = std::minmax({p[0].y, p[1].y, p[2].y, p[3].y});
        return {x0, y0, x1 - x0, y1 - y0};
    }
    friend constexpr bool operator==(const Affine&, const Affine&) = default;
    static constexpr Affine translation(Vec2 by) { return {1, 0, 0, 1, by.x, by.y}; }
    static constexpr Affine scaling(double x, double y) { return {x, 0, 0, y, 0, 0}; }
};

constexpr double radians(double degrees) { return degrees * std::numbers::pi / 180; }

}  // namespace engine

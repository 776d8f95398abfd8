// Small value types for positions, sizes and transforms. In the window y points up, in a picture down.
#pragma once

#include <algorithm>
#include <cmath>

namespace engine {

struct Point {
    float x = 0, y = 0;

    friend bool operator==(const Point&, const Point&) = default;
    friend Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
    friend Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
    friend Point operator*(Point a, float k) { return {a.x * k, a.y * k}; }
    float length() const { return std::sqrt(x * x + y * y); }
};

struct Size {
    float width = 0, height = 0;

    friend bool operator==(const Size&, const Size&) = default;
    friend Size operator*(Size a, float k) { return {a.width * k, a.height * k}; }
};

struct Rect {
    Point origin;
    Size size;

    Rect() = default;
    Rect(Point o, Size s) : origin(o), size(s) {}
    Rect(float x, float y, float width, float height) : origin{x, y}, size{width, height} {}

    float minX() const { return origin.x; }
    float minY() const { return origin.y; }
    float midX() const { return origin.x + size.width / 2; }
    float midY() const { return origin.y + size.height / 2; }
    float maxX() const { return origin.x + size.width; }
    float maxY() const { return origin.y + size.height; }

    // All four edges belong to the rectangle.
    bool contains(Point p) const { return p.x >= minX() && p.x <= maxX() && p.y >= minY() && p.y <= maxY(); }
    bool intersects(const Rect& r) const {
        return maxX() >= r.minX() && r.maxX() >= minX() && maxY() >= r.minY() && r.maxY() >= minY();
    }
    Rect intersection(const Rect& r) const {
        float x = std::max(minX(), r.minX()), y = std::max(minY(), r.minY());
        return {x, y, std::max(0.f, std::min(maxX(), r.maxX()) - x),
                std::max(0.f, std::min(maxY(), r.maxY()) - y)};
    }
    friend bool operator==(const Rect&, const Rect&) = default;
};

// x' = a x + c y + tx, y' = b x + d y + ty
struct Transform {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Point apply(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }

    // The box around the transformed rectangle.
    Rect apply(const Rect& r) const {
        Point p[4] = {apply(Point{r.minX(), r.minY()}), apply(Point{r.maxX(), r.minY()}),
                      apply(Point{r.minX(), r.maxY()}), apply(Point{r.maxX(), r.maxY()})};
        auto [x0, x1] = std::minmax({p[0].x, p[1].x, p[2].x, p[3].x});
        auto [y0, y1] = std::minmax({p[0].y, p[1].y, p[2].y, p[3].y});
        return {x0, y0, x1 - x0, y1 - y0};
    }

    // If one of the values is infinite or NaN, so is their sum.
    bool isFinite() const { return std::abs((a + b) + (c + d) + (tx + ty)) < INFINITY; }
    float determinant() const { return a * d - b * c; }

    // Only for a determinant other than 0.
    Transform inverse() const {
        float k = 1 / determinant();
        return {d * k, -b * k, -c * k, a * k, (c * ty - d * tx) * k, (b * tx - a * ty) * k};
    }

    // Applies `inner` first, then `outer`.
    friend Transform operator*(const Transform& outer, const Transform& inner) {
        return {outer.a * inner.a + outer.c * inner.b,
                outer.b * inner.a + outer.d * inner.b,
                outer.a * inner.c + outer.c * inner.d,
                outer.b * inner.c + outer.d * inner.d,
                outer.a * inner.tx + outer.c * inner.ty + outer.tx,
                outer.b * inner.tx + outer.d * inner.ty + outer.ty};
    }
    friend bool operator==(const Transform&, const Transform&) = default;
};

}  // namespace engine

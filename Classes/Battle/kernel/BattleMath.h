// The arithmetic that all battles share. Every device has to get the same result, down to the last bit. So
// numbers that may be out of range are truncated here, and angles are computed here, too, since the results
// of the C library differ from one processor to the next.
#pragma once

#include <cmath>
#include <cstdint>

namespace battle {

// Added to numbers against rounding errors. Results depend on them, so leave them there.
inline constexpr double FltEps = 0x1p-23, DblEps = 0x1p-52;

// Truncates towards zero. Numbers out of range become the nearest limit, on every processor.
constexpr int64_t truncated64(double x) {
    if (x != x) return 0;  // not a number
    return x >= 0x1p63 ? INT64_MAX : x <= -0x1p63 ? INT64_MIN : int64_t(x);
}
constexpr int32_t truncated(double x) {
    if (x != x) return 0;  // not a number
    return x >= 0x1p31 ? INT32_MAX : x <= -0x1p31 ? INT32_MIN : int32_t(x);
}

constexpr double percent(int p) { return p * 0.01 + DblEps; }
constexpr double atLeastZero(double x) { return x > 0 ? x : 0; }

// Changes a factor by p percent; `changedBack` with -p undoes it. A factor that would become 0 gets slightly
// negative instead, since 0 couldn't be undone. Negative factors count as 0: see `atLeastZero`. After several
// such changes the sign may be right only when all are undone.
constexpr double changed(double factor, int p) {
    double by = 1 + p / 100.0;
    if (by > -FltEps && by < FltEps)
        by = factor < 0 ? 0.01 : -0.01;
    else if (factor < 0 && by < 0)
        by = -by;
    return factor * by;
}
constexpr double changedBack(double factor, int p) {
    double by = 1 - p / 100.0;
    if (by > -FltEps && by < FltEps)
        by = factor > 0 ? 0.01 : -0.01;
    else if (factor > 0 && by < 0)
        by = -by;
    return factor / by;
}
// Raises a speed by p percent. With -p, undoes that.
constexpr double paced(double factor, int p) {
    return p > 0 ? factor * (1 + p / 100.0) : p < 0 ? factor / (1 - p / 100.0) : factor;
}

// Returns radians from -pi to pi, as std::atan2.
double atan2(double y, double x);
// Return the sine or cosine of an angle in degrees.
double sine(double degrees);
double cosine(double degrees);
inline constexpr double Pi = 3.14159265358979323846;

inline constexpr int FramesASecond = 30;
// Battle time, in milliseconds, at which a frame ends: three frames are exactly 100 ms.
constexpr uint32_t frameEnd(uint32_t frame) { return frame / 3 * 100 + frame % 3 * 33; }

// A position, in map units or in cells. If it is negated, a unit jumps there, over walls.
struct Point {
    float x = 0, y = 0;
    friend bool operator==(const Point&, const Point&) = default;
};
inline constexpr Point Nowhere{-1, -1};

}  // namespace battle

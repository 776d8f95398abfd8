#include "Classes/Battle/kernel/BattleMath.h"

namespace battle {

namespace {

// The series below are summed up from their last term to their first.

// Halving the angle twice brings it to pi / 16 at most, where few terms of the series are enough.
double arcTangent(double x) {
    for (int i = 0; i < 2; ++i) x = x / (1 + std::sqrt(1 + x * x));
    const double square = x * x;
    double sum = 0;
    for (int n = 25; n >= 1; n -= 2) sum = 1.0 / n - square * sum;
    return 4 * x * sum;
}

// Return the sine or cosine of an angle in radians, up to an eighth of a turn.
double sineSeries(double x) {
    const double square = x * x;
    double sum = 1;
    for (int n = 16; n >= 2; n -= 2) sum = 1 - square * sum / (n * (n + 1));
    return x * sum;
}
double cosineSeries(double x) {
    const double square = x * x;
    double sum = 1;
    for (int n = 17; n >= 1; n -= 2) sum = 1 - square * sum / (n * (n + 1));
    return sum;
}

}  // namespace

double atan2(double y, double x) {
    if (x == 0 && y == 0) return 0;
    const double ax = x < 0 ? -x : x, ay = y < 0 ? -y : y;
    double angle = ay <= ax ? arcTangent(ay / ax) : Pi / 2 - arcTangent(ax / ay);
    if (x < 0) angle = Pi - angle;
    return y < 0 ? -angle : angle;
}

double sine(double degrees) {
    // The nearest multiple of 90 degrees, and what is left of the angle.
    const int quarter = truncated(degrees / 90 + (degrees < 0 ? -0.5 : 0.5));
    const double rest = (degrees - quarter * 90.0) * (Pi / 180);
    const double value = quarter % 2 ? cosineSeries(rest) : sineSeries(rest);
    const int quarterOfTurn = (quarter % 4 + 4) % 4;  // 0 to 3, also for negative angles
    return quarterOfTurn < 2 ? value : -value;
}

double cosine(double degrees) { return sine(degrees + 90); }

}  // namespace battle

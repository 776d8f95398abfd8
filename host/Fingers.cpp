#include "host/Fingers.h"

#include <cmath>
#include <map>
#include <optional>
#include <random>

#include "engine/base/Thumb.h"
#include "engine/scene/Host.h"
#include "engine/scene/Touch.h"

using engine::Point;
using engine::TouchDispatcher;

namespace {

struct Thumbs {
    float millimetre;
    std::minstd_rand chance;
    std::map<int, Point> beside;  // for each finger, its distance from the target

    float part() { return float(chance() - chance.min()) / float(chance.max() - chance.min()); }
    Point aside(float millimetres) {
        const float angle = part() * 2 * float(M_PI);
        return Point{std::cos(angle), std::sin(angle)} * (millimetres * millimetre);
    }
};
std::optional<Thumbs> thumbs;

}  // namespace

void Fingers::useThumbs(bool use, engine::Size game) {
    if (!use) return thumbs.reset();
    thumbs = {engine::thumb::inWindow(engine::thumb::Millimetre, game), {}, {}};
}

void Fingers::touch(int phase, int id, Point at) {
    if (!thumbs) return engine::hostTouch(phase, id, at.x, at.y);
    Point& beside = thumbs->beside[id];
    if (phase == TouchDispatcher::Down) {
        beside = thumbs->aside(2 * std::sqrt(thumbs->part()));
        engine::hostTouch(phase, id, at.x + beside.x, at.y + beside.y);
        beside = beside + thumbs->aside(1);
        phase = TouchDispatcher::Moved;
    }
    engine::hostTouch(phase, id, at.x + beside.x, at.y + beside.y);
}

void Fingers::tap(Point at) {
    for (int phase : {TouchDispatcher::Down, TouchDispatcher::Up}) touch(phase, 0, at);
}

#include "host/Fingers.h"

#include <cmath>
#include <map>
#include <optional>
#include <random>

#include "engine/scene/Host.h"

using engine::Point;

namespace {

struct Thumbs {
    struct Thumb {
        Point beside, rolled;
    };
    float millimetre;
    std::minstd_rand chance;
    std::map<int, Thumb> down;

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
    // Such a phone has 16.5 pixels a millimetre and is 1080 high; what one touches grows with the window.
    constexpr float perMillimetre = 16.5f * 768 / 1080;
    thumbs = {perMillimetre * std::min(game.width / 1024, game.height / 768), {}, {}};
}

void Fingers::touch(int phase, int id, Point at) {
    if (thumbs) {
        if (phase == 0) {
            const Point beside = thumbs->aside(2 * std::sqrt(thumbs->part()));
            thumbs->down[id] = {beside, beside + thumbs->aside(1)};
        }
        const auto& [beside, rolled] = thumbs->down[id];
        at = at + (phase == 0 ? beside : rolled);
        if (phase == 2) engine::hostTouch(1, id, at.x, at.y);
    }
    engine::hostTouch(phase, id, at.x, at.y);
}

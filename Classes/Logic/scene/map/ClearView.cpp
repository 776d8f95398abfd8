#include "Classes/Logic/scene/map/ClearView.h"

#include <algorithm>

using engine::Point, engine::Rect;

namespace {

float between(const Rect& a, const Rect& b) {
    return std::max({a.minX() - b.maxX(), b.minX() - a.maxX(), a.minY() - b.maxY(), b.minY() - a.maxY()});
}

Rect around(const std::vector<Rect>& things) {
    Point low = things.front().origin, high = low;
    for (const Rect& thing : things) {
        low = {std::min(low.x, thing.minX()), std::min(low.y, thing.minY())};
        high = {std::max(high.x, thing.maxX()), std::max(high.y, thing.maxY())};
    }
    return {low, {high.x - low.x, high.y - low.y}};
}

}  // namespace

float ClearView::air(const MapView& view, const std::vector<Rect>& things, float enough) const {
    float least = std::max(window.width, window.height);
    for (const Rect& thing : things) {
        const Rect seen{(thing.origin - view.middle) * view.zoom + Point{window.width, window.height} * 0.5f,
                        thing.size * view.zoom};
        least = std::min(
            {least, seen.minX(), seen.minY(), window.width - seen.maxX(), window.height - seen.maxY()});
        for (const Rect& board : boards) least = std::min(least, between(seen, board));
        if (least < enough) return least;
    }
    return least;
}

ClearView::Found ClearView::findAt(float zoom, const std::vector<Rect>& things, Point wanted) const {
    constexpr int steps = 16;          // number of steps in each direction
    constexpr float pleasant = 0.05f;  // of the window's height: the distance that is large enough
    constexpr float aside = 0.3f;      // how much distance must be gained for each step aside
    constexpr float hidden = 4;        // factor for things that are covered
    const Rect all = around(things);
    const Point half{window.width / zoom / 2, window.height / zoom / 2};
    const Point first{all.maxX() - half.x, all.maxY() - half.y},
        last{all.minX() + half.x, all.minY() + half.y};
    wanted = onLand({wanted, zoom});
    // Rates a view. It stops as soon as the view is known to be worse than `other`.
    const auto look = [&](int i, int j, float other) {
        const Point at{first.x + (last.x - first.x) * float(i) / steps,
                       first.y + (last.y - first.y) * float(j) / steps};
        const MapView view{onLand({at, zoom}), zoom};
        const float cost = aside * zoom * (view.middle - wanted).length(), most = pleasant * window.height;
        if (most - cost <= other) return Found{view, most - cost};
        const float seen = air(view, things, other + cost);
        return Found{view, std::min({seen, hidden * seen, most}) - cost};
    };
    Found best{{onLand({{all.midX(), all.midY()}, zoom}), zoom}, -1e9f};
    // The middle is mostly a good view. Rated first, it lets the others be rejected early.
    best.worth = std::nextafter(look(steps / 2, steps / 2, best.worth).worth, best.worth);
    for (int i = 0; i <= steps; ++i)
        for (int j = 0; j <= steps; ++j)
            if (const Found found = look(i, j, best.worth); found.worth > best.worth) best = found;
    return best;
}

MapView ClearView::find(const std::vector<Rect>& things) const {
    constexpr float step = 0.96f, enough = 0.03f;  // parts of the window's height
    const Rect all = around(things);
    Found best{{}, -1e9f};  // best view of all zooms, which isn't always at the smallest
    // Zooms at which the things leave less than `enough` around them are only tried after all others.
    for (const bool tooNear : {false, true})
        for (float zoom = nearest, last = 0; zoom != last;
             last = zoom, zoom = std::max(zoom * step, furthest)) {
            const float air =
                std::min(window.width - all.size.width * zoom, window.height - all.size.height * zoom) / 2;
            if ((air < enough * window.height) != tooNear) continue;
            const Found found = findAt(zoom, things, {all.midX(), all.midY()});
            if (found.worth > best.worth) best = found;
            if (found.worth >= enough * window.height) return best.view;
        }
    return best.view;
}

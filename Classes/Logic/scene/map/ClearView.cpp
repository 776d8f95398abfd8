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
    constexpr int steps = 16;          // each way
    constexpr float pleasant = 0.05f;  // of the window's height: more air isn't worth a step aside
    constexpr float aside = 0.3f;      // what a step aside costs in air
    constexpr float hidden = 4;        // how much dearer it is to lie under something
    const Rect all = around(things);
    const Point half{window.width / zoom / 2, window.height / zoom / 2};
    const Point first{all.maxX() - half.x, all.maxY() - half.y},
        last{all.minX() + half.x, all.minY() + half.y};
    wanted = onLand({wanted, zoom});
    Found best{{onLand({{all.midX(), all.midY()}, zoom}), zoom}, -1e9f};
    float most = -1e9f;
    for (int i = 0; i <= steps; ++i)
        for (int j = 0; j <= steps; ++j) {
            const Point at{first.x + (last.x - first.x) * float(i) / steps,
                           first.y + (last.y - first.y) * float(j) / steps};
            const MapView view{onLand({at, zoom}), zoom};
            const float cost = aside * zoom * (view.middle - wanted).length();
            const float seen = air(view, things, most + cost);
            const float worth = std::min({seen, hidden * seen, pleasant * window.height}) - cost;
            if (worth <= most) continue;
            most = worth;
            best = {view, worth};
        }
    return best;
}

MapView ClearView::find(const std::vector<Rect>& things) const {
    constexpr float step = 0.96f, enough = 0.03f;  // of the window's height
    const Rect all = around(things);
    Found best{{}, -1e9f};  // at the land's edge that may be a nearer one
    for (float zoom = nearest;; zoom = std::max(zoom * step, furthest)) {
        const Found found = findAt(zoom, things, {all.midX(), all.midY()});
        if (found.worth > best.worth) best = found;
        if (found.worth >= enough * window.height || zoom <= furthest) return best.view;
    }
}

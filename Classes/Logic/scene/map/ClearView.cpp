#include "Classes/Logic/scene/map/ClearView.h"

#include <algorithm>

using engine::Point, engine::Rect;

namespace {

// Returns the distance between two areas; below 0 if they overlap.
float between(const Rect& a, const Rect& b) {
    return std::max({a.minX() - b.maxX(), b.minX() - a.maxX(), a.minY() - b.maxY(), b.minY() - a.maxY()});
}

// Returns the smallest area that contains all things. There has to be at least one.
Rect around(const std::vector<Rect>& things) {
    Point low = things.front().origin, high = low;
    for (const Rect& thing : things) {
        low = {std::min(low.x, thing.minX()), std::min(low.y, thing.minY())};
        high = {std::max(high.x, thing.maxX()), std::max(high.y, thing.maxY())};
    }
    return {low, {high.x - low.x, high.y - low.y}};
}

}  // namespace

float ClearView::air(const MapView& view, const std::vector<Rect>& things, float tooSmall) const {
    float least = std::max(window.width, window.height);
    for (const Rect& thing : things) {
        const Rect seen{(thing.origin - view.middle) * view.zoom + Point{window.width, window.height} * 0.5f,
                        thing.size * view.zoom};
        least = std::min(
            {least, seen.minX(), seen.minY(), window.width - seen.maxX(), window.height - seen.maxY()});
        for (const Rect& board : boards) least = std::min(least, between(seen, board));
        if (least < tooSmall) return least;
    }
    return least;
}

ClearView::Found ClearView::findAt(float zoom, const std::vector<Rect>& things) const {
    // How many steps the things move from one edge of the window to the other, along each axis.
    constexpr int steps = 16;
    // Space around the things that is large enough, as a part of the window's height.
    constexpr float pleasant = 0.05f;
    // Space that a view has to gain for each unit between its middle and `wanted`.
    constexpr float costOfWay = 0.3f;
    constexpr float hiddenWeighs = 4;  // factor for things that are covered
    const Rect all = around(things);
    const Point half{window.width / zoom / 2, window.height / zoom / 2};
    // A view contains all things if its middle is between `first` and `last`. At `first` the things touch the
    // right and upper edge of the window, at `last` the left and lower one.
    const Point first{all.maxX() - half.x, all.maxY() - half.y},
        last{all.minX() + half.x, all.minY() + half.y};
    const Point wanted = onLand({{all.midX(), all.midY()}, zoom});
    // Rates a view. It stops as soon as the view is known to be no better than `other`.
    const auto rate = [&](int column, int row, float other) {
        const Point at{first.x + (last.x - first.x) * float(column) / steps,
                       first.y + (last.y - first.y) * float(row) / steps};
        const MapView view{onLand({at, zoom}), zoom};
        const float cost = costOfWay * zoom * (view.middle - wanted).length(),
                    most = pleasant * window.height;
        if (most - cost <= other) return Found{view, most - cost};
        const float space = air(view, things, other + cost);
        return Found{view, std::min({space, hiddenWeighs * space, most}) - cost};
    };
    Found best{{wanted, zoom}, Lowest};
    // The view in the middle is mostly good. It is rated first, so that worse ones are rejected early.
    // `best.worth` is a little less than its worth, so that the loop still finds this view.
    best.worth = std::nextafter(rate(steps / 2, steps / 2, Lowest).worth, Lowest);
    for (int column = 0; column <= steps; ++column)
        for (int row = 0; row <= steps; ++row)
            if (const Found found = rate(column, row, best.worth); found.worth > best.worth) best = found;
    return best;
}

MapView ClearView::find(const std::vector<Rect>& things) const {
    constexpr float step = 0.96f;  // factor from one zoom to the next
    // Space that is needed around the things, as a part of the window's height.
    constexpr float enough = 0.03f;
    const Rect all = around(things);
    Found best{{}, Lowest};  // best view of all zooms, which isn't always at the smallest
    // Zooms at which the things leave less than `enough` around them are only tried after all others.
    for (const bool triesTight : {false, true})
        // The loop ends after `furthest`, since `zoom` doesn't change any more then.
        for (float zoom = nearest, last = 0; zoom != last;
             last = zoom, zoom = std::max(zoom * step, furthest)) {
            const float space =
                std::min(window.width - all.size.width * zoom, window.height - all.size.height * zoom) / 2;
            const bool isTight = space < enough * window.height;
            if (isTight != triesTight) continue;
            const Found found = findAt(zoom, things);
            if (found.worth > best.worth) best = found;
            if (found.worth >= enough * window.height) return best.view;
        }
    return best.view;
}

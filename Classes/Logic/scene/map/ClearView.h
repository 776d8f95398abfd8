// Where a map's camera stands so that all that matters is seen, and nothing that lies over the map covers it.
#pragma once

#include <functional>
#include <vector>

#include "engine/base/Geometry.h"

struct MapView {
    engine::Point middle;  // of the map
    float zoom = 1;
};

struct ClearView {
    engine::Size window;
    std::vector<engine::Rect> boards;  // in the window: clock, tray, purse
    float nearest = 1, furthest = 1;   // zoom
    // The nearest place to a middle from which land is seen.
    std::function<engine::Point(const MapView& view)> onLand;

    // The least distance in the window between what matters, in places of the map, and a board or an edge. Below 0
    // something is covered; then, and below `enough`, it may be any of those that are too small.
    float air(const MapView& view, const std::vector<engine::Rect>& things, float enough = -1e9f) const;
    // In the window's middle, or a little aside for some air around everything, and as near as it can be. What fits from
    // nowhere is seen from furthest away, with as little covered as may be.
    MapView find(const std::vector<engine::Rect>& things) const;
    // Whether that is so from here.
    bool isClear(const MapView& view, const std::vector<engine::Rect>& things) const {
        return air(view, things, 0) >= 0;
    }

private:
    struct Found {
        MapView view;
        float worth;
    };
    Found findAt(float zoom, const std::vector<engine::Rect>& things, engine::Point wanted) const;
};

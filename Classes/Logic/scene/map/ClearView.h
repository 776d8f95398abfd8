// Looks for a camera position for a map from which all important things are visible and no control covers
// them.
#pragma once

#include <functional>
#include <vector>

#include "engine/base/Geometry.h"

struct MapView {
    engine::Point middle;  // the point of the map in the middle of the window
    float zoom = 1;
};

struct ClearView {
    static constexpr float Lowest = -1e9f;  // a number below all distances

    engine::Size window;
    std::vector<engine::Rect> boards;  // controls that cover the map, in the window
    float nearest = 1, furthest = 1;   // the largest and the smallest zoom
    // Returns the point nearest to `view.middle` at which the view shows land.
    std::function<engine::Point(const MapView& view)> onLand;

    // Returns the smallest distance in the window between `things`, which are areas of the map, and a board
    // or an edge. Below 0, a thing is covered. The search ends with the first distance below `tooSmall`, and
    // returns it, though others may be smaller.
    float air(const MapView& view, const std::vector<engine::Rect>& things, float tooSmall = Lowest) const;
    // Finds the largest zoom at which all things fit with some space around them, and puts them in the middle
    // of the window, or a little aside if that leaves more space. If there is no such zoom, it returns the
    // view that comes closest to that. `things` must not be empty.
    MapView find(const std::vector<engine::Rect>& things) const;
    // Whether nothing is covered in this view.
    bool isClear(const MapView& view, const std::vector<engine::Rect>& things) const {
        return air(view, things, 0) >= 0;
    }

private:
    struct Found {
        MapView view;
        float worth;  // the space around the things, less a part of their way from the middle of the window
    };
    // Returns the best view among those with this zoom.
    Found findAt(float zoom, const std::vector<engine::Rect>& things) const;
};

// The game keeps the size with which it started. In a window of another size it is scaled as a whole and
// placed in the middle, with bars where it doesn't fit.
#pragma once

#include <algorithm>

#include "engine/base/Geometry.h"

namespace engine {

struct Viewport {
    Point corner;  // the game's corner, from the surface's corner on the same side
    float scale = 1;

    static Viewport fit(Size game, Size surface) {
        const float scale = std::min(surface.width / game.width, surface.height / game.height);
        return {{(surface.width - game.width * scale) / 2, (surface.height - game.height * scale) / 2},
                scale};
    }
    Point toGame(Point onSurface) const { return (onSurface - corner) * (1 / scale); }
    Rect toSurface(const Rect& r) const { return {corner + r.origin * scale, r.size * scale}; }
};

// Where the game is drawn on the present surface.
inline Viewport viewport;

}  // namespace engine

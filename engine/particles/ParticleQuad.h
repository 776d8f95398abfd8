// Computes the four corners of a small rotated picture, for code that draws many of them.
#pragma once

#include <numbers>

#include "engine/render/Renderer.h"

namespace engine {

struct ParticleQuad {
    Point middle;
    Size size;
    float degrees = 0;      // clockwise
    Rect part{0, 0, 1, 1};  // part of the texture, from 0 to 1, from its top left
    Color4 color;

    // Writes four vertices in the order of `Renderer::quads`, and returns the position for the next ones. `t`
    // converts positions to those in the window.
    Vertex* write(Vertex* v, const Transform& t) const {
        float angle = -degrees * std::numbers::pi_v<float> / 180;
        float cos = std::cos(angle) / 2, sin = std::sin(angle) / 2;
        // These lead from the particle's middle to the middles of its right and its upper edge.
        Point right{cos * size.width, sin * size.width}, up{-sin * size.height, cos * size.height};
        Point corners[4] = {middle - right - up, middle + right - up, middle - right + up,
                            middle + right + up};
        for (int i = 0; i < 4; ++i) {
            Point at = t.apply(corners[i]);
            *v++ = {at.x, at.y, i % 2 ? part.maxX() : part.minX(), i / 2 ? part.minY() : part.maxY(), color};
        }
        return v;
    }
};

}  // namespace engine

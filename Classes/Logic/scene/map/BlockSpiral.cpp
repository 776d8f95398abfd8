#include "Classes/Logic/scene/map/BlockSpiral.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace BlockSpiral {

// Ring n has four sides of 2n blocks, and begins after the (2n - 1)² blocks inside it.
Place placeOf(int block) {
    if (block <= 0) return {};
    int ring = 1;
    while ((2 * ring + 1) * (2 * ring + 1) <= block) ++ring;
    const int at = block - (2 * ring - 1) * (2 * ring - 1), along = at % (2 * ring);
    switch (at / (2 * ring)) {
        case 0: return {-ring + along, -ring};
        case 1: return {ring, -ring + along};
        case 2: return {ring - along, ring};
        default: return {-ring, ring - along};
    }
}

int blockAt(Place place) {
    const int ring = std::max(std::abs(place.column), std::abs(place.row));
    if (ring == 0) return 0;
    const int first = (2 * ring - 1) * (2 * ring - 1), side = 2 * ring;
    if (place.row == -ring && place.column < ring) return first + place.column + ring;
    if (place.column == ring && place.row < ring) return first + side + place.row + ring;
    if (place.row == ring && place.column > -ring) return first + 2 * side + ring - place.column;
    return first + 3 * side + ring - place.row;
}

engine::Point offsetOf(int block) {
    const Place place = placeOf(block);
    return {float(place.column - place.row) / 2, -float(place.column + place.row) / 2};
}

int blockAt(engine::Point offset) {
    return blockAt(Place{int(std::lround(offset.x - offset.y)), int(std::lround(-offset.x - offset.y))});
}

}  // namespace BlockSpiral

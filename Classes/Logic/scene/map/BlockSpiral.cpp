#include "Classes/Logic/scene/map/BlockSpiral.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace BlockSpiral {

// Returns the first block of a ring, which is its top corner. Ring 1 is around block 0. The blocks inside a
// ring form a square, and have lower numbers than the ring.
static int firstOf(int ring) { return (2 * ring - 1) * (2 * ring - 1); }
// Returns how many blocks each of a ring's four sides has. The corner where the next side begins doesn't
// count.
static int sideOf(int ring) { return 2 * ring; }

Place placeOf(int block) {
    if (block <= 0) return {};
    int ring = 1;
    while (firstOf(ring + 1) <= block) ++ring;
    const int fromTop = block - firstOf(ring), along = fromTop % sideOf(ring);
    switch (fromTop / sideOf(ring)) {
        case 0: return {-ring + along, -ring};  // the side from the top corner to the right corner
        case 1: return {ring, -ring + along};   // the side from the right corner to the bottom
        case 2: return {ring - along, ring};    // the side from the bottom to the left corner
        default: return {-ring, ring - along};  // the side from the left corner back to the top
    }
}

int blockAt(Place place) {
    const int ring = std::max(std::abs(place.column), std::abs(place.row));
    if (ring == 0) return 0;
    const int first = firstOf(ring), side = sideOf(ring);
    // The four sides, in the same order as in `placeOf`.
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

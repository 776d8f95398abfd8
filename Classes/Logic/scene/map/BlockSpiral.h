// Numbers the blocks of the maps of the sand table and the uncharted lands: 0 is in the middle, with rings
// around it, each numbered clockwise from its top corner.
#pragma once

#include "engine/base/Geometry.h"

namespace BlockSpiral {

// Steps from the middle: `column` down to the right, `row` down to the left.
struct Place {
    int column = 0, row = 0;
    bool operator==(const Place&) const = default;
};

Place placeOf(int block);
int blockAt(Place place);
// The block's distance from the middle, in blocks, with y up.
engine::Point offsetOf(int block);
// Returns the block whose middle is nearest.
int blockAt(engine::Point offset);

}  // namespace BlockSpiral

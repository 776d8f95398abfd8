// Numbers the blocks of the maps of the sand table and the uncharted lands: 0 is in the middle, with rings
// around it, each numbered clockwise from its top corner.
#pragma once

#include "engine/base/Geometry.h"

namespace BlockSpiral {

// A block's place, counted in blocks from the middle: `column` down to the right, `row` down to the left.
struct Place {
    int column = 0, row = 0;
    bool operator==(const Place&) const = default;
};

Place placeOf(int block);
int blockAt(Place place);
// Returns the way from the middle of block 0 to the middle of another block. `x` is in widths of a block, to
// the right; `y` is in heights, up.
engine::Point offsetOf(int block);
// Returns the block whose middle is nearest to an offset, which is measured as that of `offsetOf`.
int blockAt(engine::Point offset);

}  // namespace BlockSpiral

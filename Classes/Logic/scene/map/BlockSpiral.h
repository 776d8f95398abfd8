// The numbers of the blocks of sand table and uncharted lands: 0 in the middle, and around it one ring after
// the other, each from its top corner clockwise.
#pragma once

#include "engine/base/Geometry.h"

namespace BlockSpiral {

// Steps from the middle: down to the right, and down to the left.
struct Place {
    int column = 0, row = 0;
    bool operator==(const Place&) const = default;
};

Place placeOf(int block);
int blockAt(Place place);
// In blocks, with y up.
engine::Point offsetOf(int block);
// The block whose middle is nearest.
int blockAt(engine::Point offset);

}  // namespace BlockSpiral

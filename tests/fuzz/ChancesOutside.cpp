// What can be asked for outside of the town: at a place on a map, and with somebody who plays along.
#include "tests/fuzz/LostWays.h"

namespace lost {

std::vector<Chance> chancesOutside() { return {}; }

}  // namespace lost

// What can be asked for in the town, as soon as a hero, a house or a club is ready for it.
#include "tests/fuzz/LostWays.h"

namespace lost {

std::vector<Chance> chancesAtHome() { return {}; }

}  // namespace lost

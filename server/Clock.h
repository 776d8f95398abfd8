// The valley's own clock. It goes on from where it was left, however the device's was set meanwhile: else everything that
// waits for a moment would wait for the lost time once more.
#pragma once

#include "server/World.h"

namespace sample {

// Sets the servers' calendar, before anybody asks what time it is. `device` is what the device says, and `ahead` how many
// seconds later it shall be at least. Returns how many it is.
int64_t wakeClock(World& world, int64_t device, int64_t ahead);

}  // namespace sample

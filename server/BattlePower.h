// How strong the whole valley thinks somebody is.
#pragma once

#include "server/Account.h"

namespace sample {

// They talk of him, and that opens what comes next, which a letter names: however slowly he builds, something new
// begins. Once for each newcomer.
void spreadFame(Account& newcomer);

}  // namespace sample

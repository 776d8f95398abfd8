// How strong the whole valley thinks somebody is.
#pragma once

#include "server/Account.h"

namespace sample {

// They talk of him, once, and that opens what comes next: however slowly he builds, something new begins.
void spreadFame(Account& newcomer);

}  // namespace sample

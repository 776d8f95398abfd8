// How strong the whole valley thinks somebody is.
#pragma once

#include "server/Account.h"

namespace sample {

// They talk of him, and that opens what comes next, which a letter names: however slowly he builds, something new
// begins.
void spreadFame(Account& newcomer);
bool hasNothingAhead(Account& newcomer);  // he is too weak for the first of it

}  // namespace sample

// The guardians of the three folks.
#pragma once

#include "server/Account.h"

namespace sample {

// Whom a hero of this kind brings along; 0: nobody.
uint8_t guardianOf(Account& owner, uint16_t kind);

}  // namespace sample

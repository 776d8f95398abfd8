// Which guides a player has finished.
#pragma once

#include <cstdint>

// Both stay here when the value is negative.
void RequesUpdateGuide(int64_t finished);
void RequesUpdateGuideSub(int32_t step);

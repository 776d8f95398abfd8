// Requests about the signed-in player.
#pragma once

#include <cstdint>

// The sign of life, every 30 seconds.
void RequestActive();
void RequestNoticeVersion();
// What the partner's players have in his own coin.
void RequestVelmoraCash();

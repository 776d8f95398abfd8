// Messages about the player: the role snapshot, name, single values, server time.
#pragma once

#include <cstdint>

void InstallPlayerMessages();

// The sign of life, every 30 seconds.
void RequestActive();
void RequestNoticeVersion();
// What the partner's players have in his own coin.
void RequestVelmoraCash();

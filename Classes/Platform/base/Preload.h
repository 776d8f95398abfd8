// Makes the screens that every player opens while the game loads, so that nobody waits for them later.
#pragma once

// One stage a call, counted from 0; true when all are there.
bool preloadScreens(int& stage);

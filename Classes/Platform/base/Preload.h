// Makes the screens that every player opens while the game loads, so that nobody waits for them later.
#pragma once

// One stage a call; true when all are there. The caller keeps the stage from call to call and begins with 0.
bool preloadScreens(int& stage);

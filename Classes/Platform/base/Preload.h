// Makes the screens that every player opens while the game loads, so that they open faster later. Each call
// does one stage, and returns true when all are done. The caller starts with stage 0, and passes the same
// variable each time.
#pragma once

// One stage a call; true when all are there. The caller keeps the stage from call to call and begins with 0.
bool preloadScreens(int& stage);

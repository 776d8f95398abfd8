// While the game loads, makes screens that players often open, so that they open faster later.
#pragma once

// Each call does one stage, and returns true when all are done. The caller starts with stage 0, and passes
// the same variable each time.
bool preloadScreens(int& stage);

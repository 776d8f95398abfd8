// Creates some screens while the game loads. Classes/UI/Base/Screens.cpp implements this.
#pragma once

constexpr int ScreenStages = 6;

// Each call does one stage, and returns true when all are done. The caller starts with stage 0, and passes
// the same variable each time.
bool preloadScreens(int& stage);

// Z orders and touch priorities of windows that stay in front of others, whichever opened last.
#pragma once

constexpr int AboveOtherWindows = 101;  // for questions and rewards

// For SetEvtPriority: lower numbers get touches first.
constexpr int OrdinaryScreen = -1, AboveScreens = -3;

// Z orders and touch priorities of screens.
#pragma once

constexpr int AboveOtherWindows = 101;  // stays in front of others, whichever opened last

// For SetEvtPriority: lower numbers get touches first.
constexpr int OrdinaryScreen = -1, AboveScreens = -3;

// Z orders and touch priorities of windows that stay in front of others, whichever opened last.
#pragma once

constexpr int AboveOtherWindows = 101;  // for questions and rewards

// For SetEvtPriority: the window gets touches before ordinary screens, which have -1.
constexpr int AboveScreens = -3;

// Z orders of windows that stay in front of others, whichever opened last.
#pragma once

constexpr int AboveOtherWindows = 101;  // for questions and rewards

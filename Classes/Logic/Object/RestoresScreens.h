// For code that can't include GameStateMgr.h. GameStateMgr.cpp implements the function.
#pragma once

// Whether the screens of the previous state are opening again after the player has left a mode.
bool restoresScreens();

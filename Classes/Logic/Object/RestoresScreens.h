// Tells code that can't include GameStateMgr.h whether screens are being restored. GameStateMgr.cpp implements
// it.
#pragma once

// True while the screens of the previous state open again after a mode was left.
bool restoresScreens();

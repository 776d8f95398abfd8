// For code that can't use `GameStateMgr`, which implements it.
#pragma once

// True while the screens of the previous state open again after a mode was left.
bool restoresScreens();

// For all that lies below the game controller: see GameStateMgr, which answers.
#pragma once

// The state below a mode is back, its screens aren't all there yet.
bool restoresScreens();

// Whether a guide is running: it leads the player through something new, step by step. Implemented in
// Classes/Logic/Guide/StepManager.cpp.
#pragma once

bool isGuided();
